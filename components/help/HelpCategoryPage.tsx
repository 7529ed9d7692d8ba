import { ScrollView, StyleSheet } from 'react-native';
import { Card, EmptyState, ListRow, Loaded, Missing, Screen, ThemedText } from '@/components/ui';
import { helpApi } from '@/lib/api/help';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { ArticleRow } from './ArticleRow';

type Props = { slug: string; title: string };

/** The help articles on one subject, and the subjects within it. */
export function HelpCategoryPage({ slug, title }: Props) {
  const load = useLoad(helpApi.getCategoryArticles.orThrow, slug && { slug, page_size: 50 });
  const { category, subcategories = [], articles = [], total = 0 } = load.data ?? {};
  return (
    <Screen title={category?.name || title || '分类'}>
      {slug ? (
        <Loaded whole load={load}>
          {() => (
            <ScrollView contentContainerStyle={styles.page}>
              {subcategories.length ? (
                <>
                  <ThemedText type="hint">子分类</ThemedText>
                  <Card>
                    {subcategories.map((inside, place) => (
                      <ListRow
                        key={inside.id}
                        divided={place > 0}
                        left={<ThemedText style={styles.icon}>{inside.icon}</ThemedText>}
                        title={inside.name}
                        subtitle={`${inside.article_count} 篇文章`}
                        onPress={() =>
                          openPath('/my/help/category/[slug]', { slug: inside.slug, title: inside.name })
                        }
                      />
                    ))}
                  </Card>
                </>
              ) : null}
              <ThemedText type="hint">文章 {total ? `（${total}）` : ''}</ThemedText>
              {articles.length ? (
                <Card>
                  {articles.map((article, place) => (
                    <ArticleRow key={article.id} article={article} divided={place > 0} />
                  ))}
                </Card>
              ) : (
                <EmptyState icon="document-text-outline" title="该分类下暂无文章" />
              )}
            </ScrollView>
          )}
        </Loaded>
      ) : (
        <Missing title="分类不存在" />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, padding: 16 },
  icon: { fontSize: 20, lineHeight: 28 },
});
