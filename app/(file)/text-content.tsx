import { StyleSheet } from 'react-native';
import { EmptyState, Loaded, LongText, Screen } from '@/components/ui';
import { useContentText } from '@/lib/library/content-text';
import { formatOf } from '@/lib/library/formats';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';

export default function TextContentPage() {
  const contentId = useIdParam('contentId');
  const load = useContentText(contentId, useIdParam('nodeId'));
  const title = useTextParam('title') || '文本内容';
  const { cardBackground } = usePalette();
  return (
    <Screen title={load.data?.content.title || title}>
      {contentId === null ? (
        <EmptyState icon="document-text-outline" title="缺少文本内容参数" />
      ) : (
        <Loaded load={load}>
          {({ content, text }) =>
            text === null ? (
              <EmptyState icon="document-text-outline" title="当前内容没有可显示的文本" />
            ) : (
              <LongText
                isMarkdown={formatOf(content.content_format).holds === 'markdown'}
                textStyle={styles.text}
                contentContainerStyle={[styles.card, { backgroundColor: cardBackground }]}
              >
                {text || '(空内容)'}
              </LongText>
            )
          }
        </Loaded>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { margin: 16, padding: 16, borderRadius: 14 },
  text: { fontSize: 15, lineHeight: 24 },
});
