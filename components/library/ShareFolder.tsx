import { useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { IconButton } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { alertError } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { usePalette } from '@/lib/theme/use-theme';

/** Hands a folder on as a poster, public or not. */
export function ShareFolder({ folder }: { folder: StudyFolder | undefined }) {
  const { primary } = usePalette();
  const [sharing, setSharing] = useState(false);

  async function share({ id, title, description, contents_count, children_count }: StudyFolder) {
    const facts = [
      contents_count ? `${contents_count} 项资料` : '',
      children_count ? `${children_count} 子文件夹` : '',
    ];
    setSharing(true);
    await shareWithMiniprogramQr({
      kind: 'folder',
      targetId: id,
      sourceTag: 'app-share-folder',
      title,
      description: description || undefined,
      meta: facts.filter(Boolean).join(' · '),
    }).catch((error) => alertError('分享失败', error));
    setSharing(false);
  }

  // The first poster of all waits for its fonts.
  if (sharing) return <ActivityIndicator size="small" color={primary} style={styles.busy} />;
  return (
    <IconButton
      icon="share-social-outline"
      label="分享"
      disabled={!folder}
      onPress={() => folder && share(folder)}
    />
  );
}

const styles = StyleSheet.create({ busy: { width: 40, height: 40 } });
