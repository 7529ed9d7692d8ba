import { router } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { ACCENT } from '@/components/library/accent';
import { HintBanner } from '@/components/library/HintBanner';
import { SharedContent } from '@/components/library/SharedContent';
import { Button, Loaded, Screen } from '@/components/ui';
import { ApiError } from '@/lib/api/error';
import { loadable } from '@/lib/api/loadable';
import { studyApi } from '@/lib/api/study';
import { useClaimFolder } from '@/lib/library/use-claim-folder';
import { useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { goBack } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function SharedFolderContentPreviewScreen() {
  const token = useTextParam('token').trim();
  const content_id = useIdParam('contentId');
  const trial = useLoad(readTrial, { token, content_id });
  const { claiming, claim } = useClaimFolder(token);
  useEffect(
    () =>
      logger.info(
        '[FolderRoute] 进入分享文件夹内容试看页 folder/shared/[token]/content/[contentId]',
        token,
        content_id,
      ),
    [token, content_id],
  );

  const openFolder = () =>
    token ? router.dismissTo({ pathname: '/folder/shared/[token]', params: { token } }) : goBack();

  return (
    <Screen
      title="试读"
      onBack={openFolder}
      foot={
        <View style={styles.foot}>
          <Button kind="soft" title="返回资料库" onPress={openFolder} style={styles.button} />
          <Button
            title="立即领取"
            busy={claiming}
            disabled={!token}
            onPress={claim}
            style={[styles.button, styles.claim]}
          />
        </View>
      }
    >
      <View style={styles.banner}>
        <HintBanner icon="information-circle-outline" text="仅试看 · 领取后可保存到我的云端目录" />
      </View>
      <Loaded load={trial}>{(preview) => <SharedContent {...preview} />}</Loaded>
    </Screen>
  );
}

const readTrial = loadable('trial', async (of: { token: string; content_id: number | null }) => {
  const { token, content_id } = of;
  if (!token || !content_id) throw new Error('参数无效');
  try {
    return await studyApi.getSharedContentPreview({ token, content_id });
  } catch (error) {
    const isLocked = error instanceof Error && /403|领取后查看|forbidden/i.test(error.message);
    throw isLocked ? new ApiError('此内容需领取后查看', 403) : error;
  }
});

const styles = StyleSheet.create({
  foot: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
  claim: { backgroundColor: ACCENT },
  banner: { paddingHorizontal: 16, paddingTop: 12 },
});
