import { StyleSheet } from 'react-native';
import { IconButton, Spinner } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { alertError, confirm } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { useBusy } from '@/lib/use-busy';

type Props = { folder: StudyFolder | undefined; onShared: () => Promise<unknown> };

/** Hands a folder on as a poster, public or not. */
export function ShareFolder({ folder, onShared }: Props) {
  const { busy, run } = useBusy(async () => {
    if (!folder) return;
    const isOpen = folder.is_public || folder.is_handed_on;
    if (!isOpen && !(await confirm('分享文件夹', OPENED, { yes: '分享' }))) return;
    await sharePoster(folder);
    await onShared();
  });
  // The first poster of all waits for its fonts.
  if (busy) return <Spinner style={styles.busy} />;
  return <IconButton icon="share-social-outline" label="分享" disabled={!folder} onPress={run} />;
}

const OPENED =
  '这个文件夹还没有公开。拿到海报的人都能打开它，并领取里面的全部内容；把「公开」打开再关上，海报就会失效。';

function sharePoster({ id, title, description, contents_count, children_count }: StudyFolder) {
  const facts = [
    contents_count ? `${contents_count} 项资料` : '',
    children_count ? `${children_count} 子文件夹` : '',
  ];
  return shareWithMiniprogramQr({
    kind: 'folder',
    targetId: id,
    sourceTag: 'app-share-folder',
    title,
    description: description || undefined,
    meta: facts.filter(Boolean).join(' · '),
  }).catch((error) => alertError('分享失败', error));
}

const styles = StyleSheet.create({ busy: { width: 40, height: 40 } });
