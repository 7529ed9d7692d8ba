import { ScrollView, StyleSheet } from 'react-native';
import { Card, EmptyState, Loaded, MarkdownText, Screen, ThemedText } from '@/components/ui';
import { isMarkdownFormat, useContentText } from '@/lib/library/content-text';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function TextContentPage() {
  const contentId = useIdParam('contentId');
  const load = useContentText(contentId, useIdParam('nodeId'));
  const title = useTextParam('title') || '文本内容';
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
              <ScrollView contentContainerStyle={styles.page}>
                <Card style={styles.card}>
                  {text && isMarkdownFormat(content.content_format) ? (
                    <MarkdownText>{text}</MarkdownText>
                  ) : (
                    <ThemedText selectable style={styles.text}>
                      {text || '(空内容)'}
                    </ThemedText>
                  )}
                </Card>
              </ScrollView>
            )
          }
        </Loaded>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16 },
  card: { padding: 16 },
  text: { fontSize: 15, lineHeight: 24 },
});
