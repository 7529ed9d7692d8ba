import { StyleSheet, View } from 'react-native';
import { VideoStage } from '@/components/media/VideoStage';
import { Card, EmptyState, Loaded, Screen, SignedIn, Spinner, ThemedText } from '@/components/ui';
import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { LOCAL_VIDEO_ASSETS } from '@/lib/library/local-videos';
import { isVideoFile, playAddress } from '@/lib/library/play-address';
import { useLoad } from '@/lib/load';
import { backTo, lessonAt } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function VideoPlayerPage() {
  const title = useTextParam('title') || '视频学习';
  const description = useTextParam('description');
  const contentId = useIdParam('contentId');
  const back = backTo(lessonAt(useIdParam('nodeId')));
  const packaged = LOCAL_VIDEO_ASSETS.get(useTextParam('localAssetKey'));
  if (packaged !== undefined) {
    const head = description ? <ThemedText style={styles.head}>{description}</ThemedText> : null;
    return <VideoStage title={title} onBack={back} video={packaged} isUpright head={head} />;
  }
  if (contentId !== null)
    return (
      <SignedIn title={title}>
        <ContentVideo content_id={contentId} title={title} onBack={back} />
      </SignedIn>
    );
  return (
    <Screen title={title}>
      <EmptyState icon="videocam-outline" title="缺少视频内容参数" />
    </Screen>
  );
}

type VideoProps = { content_id: number; title: string; onBack?: () => void };

function ContentVideo({ content_id, title, onBack }: VideoProps) {
  const load = useLoad(studyApi.getContent, { content_id }, { fresh: true });
  const content = load.data;
  const heading = content?.title || title;
  const address = content && playAddress(content);
  if (address) {
    const source = isVideoFile(address, content) ? { video: address } : { page: address };
    return (
      <VideoStage
        title={heading}
        onBack={onBack}
        {...source}
        foot={<About content={content} title={heading} />}
      />
    );
  }
  return (
    <Screen title={heading} onBack={onBack}>
      <Loaded whole load={load} waiting={<Waiting />}>
        {() => <EmptyState icon="videocam-outline" title="当前视频还没有可播放地址" />}
      </Loaded>
    </Screen>
  );
}

const Waiting = () => (
  <View role="status" style={styles.waiting}>
    <Spinner />
    <ThemedText type="hint">视频加载中...</ThemedText>
  </View>
);

function About({ content, title }: { content: ContentItem; title: string }) {
  const { description, content_format, original_filename } = content;
  return (
    <Card style={styles.about}>
      <ThemedText style={styles.title}>{title}</ThemedText>
      {description ? <ThemedText type="hint">{description}</ThemedText> : null}
      <ThemedText type="hint">
        类型：{content_format || 'video'}
        {original_filename ? ` · 文件：${original_filename}` : ''}
      </ThemedText>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { fontSize: 14, lineHeight: 22 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10, paddingBottom: 80 },
  about: { borderRadius: 16, padding: 14, gap: 8 },
  title: { fontSize: 16, fontWeight: '700' },
});
