import { StyleSheet, View } from 'react-native';
import { Loaded, LongText, Missing, Pill, Screen, ThemedText } from '@/components/ui';
import { type HelpArticle, helpApi } from '@/lib/api/help';
import { useLoad } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';

const GONE = '文章不存在或已下架';

/** One help article. */
export function HelpArticlePage({ slug }: { slug: string }) {
  const load = useLoad(helpApi.getArticle.orThrow, slug && { slug });
  return (
    <Screen title={load.data?.title ?? '文章详情'}>
      {slug ? (
        <Loaded whole load={load}>
          {(article) => (
            <LongText isMarkdown contentContainerStyle={styles.page} head={<Head article={article} />}>
              {article.content}
            </LongText>
          )}
        </Loaded>
      ) : (
        <Missing icon="alert-circle-outline" title={GONE} />
      )}
    </Screen>
  );
}

function Head({ article }: { article: HelpArticle }) {
  const { accentText, softBackground } = usePalette();
  const { icon, title, summary, category_icon, category_name, view_count, tags } = article;
  return (
    <View style={styles.head}>
      <ThemedText type="hint">
        {icon} {category_icon} {category_name} · {view_count ?? 0} 次阅读
      </ThemedText>
      <ThemedText type="title">{title}</ThemedText>
      {summary ? <ThemedText type="hint">{summary}</ThemedText> : null}
      <View style={styles.tags}>
        {tags?.map((tag) => (
          <Pill key={tag} label={tag} color={accentText} fill={softBackground} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16 },
  head: { gap: 8, paddingBottom: 12 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
