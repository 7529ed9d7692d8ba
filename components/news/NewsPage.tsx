/*
 * Loads an article by its id and shows it as one long Markdown text, with the cover, title and
 * facts as its head. HTML bodies are converted first, so a single renderer serves both formats.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Loaded, LongText, Pill, Screen, ThemedText } from '@/components/ui';
import { type NewsArticle, newsApi } from '@/lib/api/news';
import { useLoad } from '@/lib/load';
import { htmlToMarkdown } from '@/lib/news/html-to-markdown';

/** An article of the makers'. */
export function NewsPage({ id, title }: { id: number; title: string }) {
  const load = useLoad(newsApi.getNews, { news_id: id });
  // The title passed in stands until the article is there. `||` also skips an empty title, down to
  // 资讯详情.
  return (
    <Screen title={load.data?.title || title || '资讯详情'}>
      <Loaded whole load={load}>
        {(article) => (
          <LongText isMarkdown contentContainerStyle={styles.page} head={<Head article={article} />}>
            {bodyOf(article) || '暂无正文'}
          </LongText>
        )}
      </Loaded>
    </Screen>
  );
}

/**
 * The format is compared without regard to case, so "HTML" is converted too. Any other body is
 * only trimmed: null gives undefined and "  " gives "", and both lead to 暂无正文.
 */
const bodyOf = ({ content, content_format }: NewsArticle) =>
  content_format?.toLowerCase() === 'html' ? htmlToMarkdown(content ?? '') : content?.trim();

/**
 * Missing facts leave no gap: without an author the line is just "12 阅读", and a missing count
 * reads as 0.
 */
function Head({ article }: { article: NewsArticle }) {
  const { title, cover_url, category, author_name, read_count, summary } = article;
  return (
    <View style={styles.head}>
      {cover_url ? <Image source={{ uri: cover_url }} style={styles.cover} /> : null}
      <ThemedText type="title">{title}</ThemedText>
      <View style={styles.row}>
        {category ? <Pill label={category} color="#92400e" fill="#fef3c7" /> : null}
        <ThemedText type="hint">
          {[author_name, `${read_count ?? 0} 阅读`].filter(Boolean).join(' · ')}
        </ThemedText>
      </View>
      {summary ? <ThemedText type="hint">{summary}</ThemedText> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16 },
  head: { gap: 10, paddingBottom: 12 },
  cover: { width: '100%', aspectRatio: 7 / 3, borderRadius: 12 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
