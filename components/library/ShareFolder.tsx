import { StyleSheet } from 'react-native';
import { IconButton, Spinner } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { alertError } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { useBusy } from '@/lib/use-busy';

/** Hands a folder on as a poster, public or not. */
export function ShareFolder({ folder }: { folder: StudyFolder | undefined }) {
  const { busy, run } = useBusy(() => folder && sharePoster(folder));
  // The first poster of all waits for its fonts.
  if (busy) return <Spinner style={styles.busy} />;
  return <IconButton icon="share-social-outline" label="分享" disabled={!folder} onPress={run} />;
}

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
