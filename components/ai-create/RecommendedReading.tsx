import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, Loaded, Pill, Tap, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { type HelpArticleSummary, helpApi } from '@/lib/api/help';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { formatRelativeCn } from '@/lib/time';

/** What the help has to say about making things with the AI. */
export function RecommendedReading() {
  const { mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(true);
  const category = useLoad(
    helpApi.getCategoryArticles.orThrow,
    { slug: 'ai-create', page_size: 50 },
    { once: true },
  );
  return (
    <Card>
      <Tap
        label={`${isOpen ? '收起' : '展开'}推荐阅读`}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.head}
      >
        <ThemedText type="heading" style={styles.heading}>
          推荐阅读
        </ThemedText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <Loaded
          load={{ ...category, data: category.data?.articles }}
          empty="暂无帮助文档"
          failed={() => (
            <ThemedErrorBanner message="推荐阅读加载失败，请检查网络后重试" onRetry={category.reload} />
          )}
        >
          {(articles) => articles.map((article) => <Article key={article.id} article={article} />)}
        </Loaded>
      ) : null}
    </Card>
  );
}

const metaOf = ({ view_count = 0, updated_at }: HelpArticleSummary) =>
  [view_count > 0 && `${view_count} 阅读`, formatRelativeCn(updated_at)].filter(Boolean).join(' · ');

function Article({ article }: { article: HelpArticleSummary }) {
  const { border, mutedIcon } = usePalette();
  const { slug, title, summary, is_featured } = article;
  return (
    <Tap
      label={`推荐阅读：${title}`}
      onPress={() => openPath('/my/help/doc-detail', { slug })}
      style={[styles.article, { borderColor: border }]}
    >
      <View style={styles.words}>
        <View style={styles.line}>
          <ThemedText numberOfLines={1} style={styles.title}>
            {title}
          </ThemedText>
          {is_featured ? <Pill label="精选" color="#B45309" fill="#FEF3C7" /> : null}
        </View>
        {summary ? (
          <ThemedText type="hint" numberOfLines={2} style={styles.summary}>
            {summary}
          </ThemedText>
        ) : null}
        <ThemedText type="hint" style={styles.meta}>
          {metaOf(article)}
        </ThemedText>
      </View>
      <Icon name="chevron-forward" size={18} color={mutedIcon} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  head: { minHeight: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  heading: { flex: 1 },
  article: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  words: { flex: 1, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flexShrink: 1, fontSize: 15 },
  summary: { fontSize: 13, lineHeight: 19 },
  meta: { fontSize: 12 },
});
