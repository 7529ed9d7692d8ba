import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Card, EmptyState, ListRow, Loaded, SearchField, Spinner, ThemedText } from '@/components/ui';
import { type HelpArticleSummary, type HelpCategoryNode, helpApi } from '@/lib/api/help';
import { SCENES, searchScene } from '@/lib/help/scenes';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { useLoad } from '@/lib/load';
import { useCalmed } from '@/lib/use-calmed';
import { ArticleRow } from './ArticleRow';

/** The help documents, to search and to look through. What fits what the learner is doing stands first. */
export function HelpDocsHomePanel({ scene }: { scene?: StudyFeedbackSource }) {
  const [typed, type] = useState('');
  const query = useCalmed(typed.trim(), 300);
  const home = useLoad(helpApi.getHome.orThrow);
  const found = useLoad(helpApi.search.orThrow, Boolean(typed.trim() && query) && { q: query });
  const fitting = useLoad(searchScene, scene ? { scene } : null);
  return (
    <View style={styles.panel}>
      <View style={styles.search}>
        <SearchField placeholder="搜索帮助文档..." value={typed} onChange={type} />
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        {typed.trim() ? (
          <Loaded load={found}>
            {(articles) => <Articles title={`搜索结果（${articles.length}）`} articles={articles} />}
          </Loaded>
        ) : (
          <>
            {scene && (fitting.data ? fitting.data.length : !fitting.error) ? (
              <Articles {...SCENES[scene]} articles={fitting.data} />
            ) : null}
            <Loaded load={home}>
              {({ categories_tree, categories, featured_articles }) => (
                <>
                  <Categories nodes={categories_tree.length ? categories_tree : categories} />
                  <Articles title="精选文章" articles={featured_articles} none="暂无精选文章" />
                </>
              )}
            </Loaded>
          </>
        )}
      </ScrollView>
    </View>
  );
}

type ArticlesProps = {
  title: string;
  hint?: string;
  /** Missing while they are being looked for. */
  articles?: HelpArticleSummary[];
  none?: string;
};

const Articles = ({ title, hint, articles, none = '没有找到相关文章' }: ArticlesProps) => (
  <>
    <View>
      <ThemedText type="heading">{title}</ThemedText>
      {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
    </View>
    {!articles ? (
      <View style={styles.waiting}>
        <Spinner />
        <ThemedText type="hint">正在匹配文档…</ThemedText>
      </View>
    ) : articles.length ? (
      <Card>
        {articles.map((article, place) => (
          <ArticleRow key={article.id} article={article} divided={place > 0} />
        ))}
      </Card>
    ) : (
      <EmptyState icon="document-text-outline" title={none} />
    )}
  </>
);

function Categories({ nodes }: { nodes: HelpCategoryNode[] }) {
  const [leaf, openLeaf] = useState('');
  return nodes.length ? (
    <>
      <ThemedText type="heading">分类浏览</ThemedText>
      <Card>
        <CategoryTreeRows nodes={nodes} leaf={leaf} openLeaf={openLeaf} />
      </Card>
    </>
  ) : null;
}

type TreeProps = {
  nodes: HelpCategoryNode[];
  /** The one whose articles are open, in the whole tree. */
  leaf: string;
  openLeaf: (slug: string) => void;
};

/** The subjects, each of which unfolds what is in it. */
function CategoryTreeRows({ nodes, leaf, openLeaf }: TreeProps) {
  const [open, setOpen] = useState<string[]>([]);
  return nodes.map(({ id, slug, name, icon, article_count, children }, place) => {
    const isLeaf = !children.length;
    const isOpen = isLeaf ? leaf === slug : open.includes(slug);
    const toggle = () =>
      isLeaf
        ? openLeaf(isOpen ? '' : slug)
        : setOpen(isOpen ? open.filter((one) => one !== slug) : [...open, slug]);
    return (
      <View key={id}>
        <ListRow
          divided={place > 0}
          left={<ThemedText style={styles.icon}>{icon}</ThemedText>}
          title={name}
          subtitle={children.length ? `${children.length} 个子类` : `${article_count} 篇文章`}
          open={isOpen}
          onPress={toggle}
        />
        {isOpen ? (
          <View style={styles.inside}>
            <CategoryTreeRows nodes={children} leaf={leaf} openLeaf={openLeaf} />
            <CategoryArticles slug={slug} isLeaf={isLeaf} />
          </View>
        ) : null}
      </View>
    );
  });
}

function CategoryArticles({ slug, isLeaf }: { slug: string; isLeaf: boolean }) {
  const load = useLoad(helpApi.getCategoryArticles.orThrow, { slug });
  return (
    <Loaded load={load}>
      {({ articles }) =>
        articles.length ? (
          articles.map((article) => <ArticleRow key={article.id} article={article} />)
        ) : isLeaf ? (
          <ThemedText type="hint" style={styles.none}>
            暂无文章
          </ThemedText>
        ) : null
      }
    </Loaded>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1 },
  search: { paddingHorizontal: 16, paddingTop: 12 },
  page: { gap: 12, padding: 16 },
  icon: { fontSize: 20, lineHeight: 28 },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  none: { padding: 14 },
  inside: { paddingLeft: 12 },
});
