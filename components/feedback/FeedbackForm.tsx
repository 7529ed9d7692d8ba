import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Button, ChipRow, TextField, ThemedText } from '@/components/ui';
import { feedbackApi } from '@/lib/api/feedback';
import { CONTACT_WECHAT_ID } from '@/lib/build';
import { FEEDBACK_CATEGORIES } from '@/lib/feedback/categories';
import { type FeedbackDraft, keepDraft, readDraft } from '@/lib/feedback/draft';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { reloadShown } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { device } from '@/lib/platform/device';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';

const LEAST = 5;
const MOST = 500;

type Props = {
  /** What the learner was doing, where they came from there. */
  source?: StudyFeedbackSource;
  /** What they have written there already. */
  draft: string;
  onSent?: () => void;
};

/** Takes down what doesn't work, or could be better. What was typed is kept until it has been sent. */
export function FeedbackForm({ source, draft, onSent }: Props) {
  const owner = usePerson()?.id ?? null;
  const scope = source ?? 'general';
  const [fields, setFields] = useState<FeedbackDraft>({
    category: source ? 'content' : 'bug',
    content: draft,
    contact: '',
  });
  const put = (changed: Partial<FeedbackDraft>) => {
    const next = { ...fields, ...changed };
    setFields(next);
    keepDraft(scope, { ...next, owner });
  };
  const restore = useEffectEvent((kept: FeedbackDraft | null) => {
    // What was brought along, or typed meanwhile, is newer.
    if (kept && !fields.content) setFields(kept);
  });
  useEffect(() => {
    readDraft(scope, owner).then(restore);
  }, [scope, owner]);

  const { category, content, contact } = fields;
  const isReport = category === 'report';
  const sending = useBusy(
    async () => {
      await feedbackApi.submit({
        category,
        content: content.trim(),
        contact: isReport ? '' : contact.trim(),
        device_info: device.os_version,
        app_version: device.app_version,
        source,
      });
      put({ content: '', contact: '' });
      reloadShown(feedbackApi.getList.orThrow);
      alert('提交成功', '感谢反馈，我们会尽快处理！');
      onSent?.();
    },
    { failed: '提交失败' },
  );

  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
      <ThemedText style={styles.label}>问题类型</ThemedText>
      <ChipRow
        wrap
        options={FEEDBACK_CATEGORIES}
        value={category}
        onChange={(category) => put({ category })}
      />
      <TextField
        multiline
        label="问题描述"
        placeholder={
          isReport ? '请描述违规内容及相关信息（至少 5 个字）' : '请详细描述您遇到的问题或建议（至少 5 个字）'
        }
        most={MOST}
        value={content}
        onChangeText={(content) => put({ content })}
        readOnly={sending.busy}
        style={styles.lines}
      />
      <ThemedText type="hint" style={styles.count}>
        {[...content].length}/{MOST}
      </ThemedText>
      {isReport ? (
        <ThemedText type="hint">
          无需填写联系方式：处理进展原则上在 3 个工作日内通过 App 内「消息通知」告知您。如有疑问，可在「我的 →
          联系我们」添加客服微信（{CONTACT_WECHAT_ID}）。
        </ThemedText>
      ) : (
        <TextField
          label="联系方式（选填）"
          placeholder="手机号 / 邮箱 / 微信，方便我们联系您"
          most={60}
          value={contact}
          onChangeText={(contact) => put({ contact })}
          readOnly={sending.busy}
        />
      )}
      <Button
        title={isReport ? '提交举报' : '提交反馈'}
        busy={sending.busy}
        disabled={[...content.trim()].length < LEAST}
        onPress={sending.run}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  label: { fontSize: 14, fontWeight: '600' },
  lines: { minHeight: 130 },
  count: { marginTop: -6, textAlign: 'right' },
});
