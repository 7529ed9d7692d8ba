/*
 * Lets the learner pick a picture for an assistant or go back to the usual one. Both ways store
 * the change first, then wait for the caller to refresh, and only then report success.
 */
import { Card, ListRow } from '@/components/ui';
import { type AssistantRef, clearAssistantAvatar, saveAssistantAvatar } from '@/lib/chat/own-look';
import { pickAvatar } from '@/lib/platform/avatar-picture';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';

type Props = {
  assistant: AssistantRef;
  /** The learner has given it a picture of their own. */
  hasOwn: boolean;
  /**
   * Waited for before the success message; if it rejects, that message is not shown.
   */
  onChanged: () => Promise<unknown>;
};

const FAILED = { failed: '设置失败', otherwise: '保存头像失败' };

/** Gives an assistant a picture, on this device. */
export function AvatarChoice({ assistant, hasOwn, onChanged }: Props) {
  // Leaves quietly when no picture was picked or the save reports that nothing was kept, so
  // neither a refresh nor a success message follows.
  const choosing = useBusy(async () => {
    const picture = await pickAvatar(() => {});
    if (!picture) return;
    const { uri, name: filename, type: mimeType } = picture;
    if (!(await saveAssistantAvatar(assistant, uri, { filename, mimeType }))) return;
    await onChanged();
    alert('设置成功', '助手头像已更新');
  }, FAILED);
  // Can be started only while hasOwn is set, as the row is disabled otherwise.
  const clearing = useBusy(async () => {
    await clearAssistantAvatar(assistant);
    await onChanged();
    alert('已恢复', '已恢复默认助手头像');
  }, FAILED);
  return (
    <Card>
      <ListRow
        title="更换助手头像"
        subtitle="从相册选择一张图片"
        busy={choosing.busy}
        onPress={choosing.run}
      />
      <ListRow
        divided
        title="恢复默认头像"
        subtitle={assistant.isCompanion ? '恢复为 App 默认 logo' : '恢复为助手原始头像'}
        disabled={!hasOwn}
        busy={clearing.busy}
        onPress={clearing.run}
      />
    </Card>
  );
}
