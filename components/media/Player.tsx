/*
 * Plays a source in the lazily loaded native player until that reports a failure, then puts an
 * alert with a retry button in its place. A single flag chooses between the two, so the broken
 * player is unmounted, and a retry mounts a new one that starts afresh with the same source.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyState, later } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

const NativeVideoPlayer = later(() => import('@/lib/platform/native-video-player'));

/** Fills its frame with a video or a sound, or says that there is nothing to play. */
export function Player({ source }: { source: string | number }) {
  const { cardBackground } = usePalette();
  const [hasFailed, setFailed] = useState(false);
  if (!hasFailed) return <NativeVideoPlayer videoSource={source} onFailed={() => setFailed(true)} />;
  return (
    <View role="alert" style={[styles.failed, { backgroundColor: cardBackground }]}>
      <EmptyState
        icon="alert-circle-outline"
        title="无法播放"
        description="文件已被删除，或者网络不通"
        ctaLabel="重试"
        onCtaPress={() => setFailed(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ failed: { ...StyleSheet.absoluteFill, justifyContent: 'center' } });
