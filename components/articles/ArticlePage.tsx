import { useEffect, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import {
  Button,
  Card,
  EmptyState,
  Icon,
  IconButton,
  type IconName,
  Loaded,
  Pill,
  Screen,
  ThemedText,
} from '@/components/ui';
import { type SubscriptionContent, subscriptionApi } from '@/lib/api/subscriptions';
import { hashColor, snapshotIn } from '@/lib/articles/article';
import { isAwaited, useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { openOutside, openWebPage } from '@/lib/navigation';
import { shareText } from '@/lib/platform/share-text';
import { usePalette } from '@/lib/theme/use-theme';
import { getRelativeTime } from '@/lib/time';
import { useBusy } from '@/lib/use-busy';

const WEEK = 7;
const HOT = 0.9;

type Props = {
  id: number | null /** The article as whoever leads here has it already, as JSON. */;
  data: string;
};

/** An article from outside: what it says in short, and the ways to read it whole. */
export function ArticlePage({ id, data }: Props) {
  const load = useLoad(subscriptionApi.getContent.orThrow, id && { content_id: id });
  const [starred, setStarred] = useState<boolean>();
  const article = load.data ?? snapshotIn(data);
  useEffect(() => {
    if (id) subscriptionApi.updateContentState.quietly({ content_id: id, is_read: true });
  }, [id]);
  if (article)
    return (
      <Article
        article={{ ...article, is_starred: starred ?? article.is_starred }}
        // What came with the address may be old.
        isStarKnown={!id || !isAwaited(load)}
        onStar={setStarred}
      />
    );
  return (
    <Screen title="">
      {id ? (
        <Loaded whole load={load}>
          {() => <EmptyState title="内容加载失败" />}
        </Loaded>
      ) : (
        <EmptyState title="内容加载失败" />
      )}
    </Screen>
  );
}

type ArticleProps = {
  article: SubscriptionContent;
  isStarKnown: boolean;
  onStar: (isStarred: boolean) => void;
};

function Article({ article, isStarKnown, onStar }: ArticleProps) {
  const { id, title, url, source_name, is_starred = false } = article;
  const { text } = usePalette();
  const starring = useBusy(async () => {
    onStar(!is_starred);
    if (await subscriptionApi.updateContentState.quietly({ content_id: id, is_starred: !is_starred })) return;
    logger.warn('subscription-detail 收藏更新失败');
    onStar(is_starred);
  });
  const share = () =>
    shareText(`${title}\n${url ?? ''}`).catch((error) => logger.warn('subscription-detail 分享失败', error));
  return (
    <Screen
      title={source_name ?? ''}
      right={
        <>
          <IconButton
            icon={is_starred ? 'star' : 'star-outline'}
            label={is_starred ? '取消收藏' : '收藏'}
            color={is_starred ? '#f59e0b' : text}
            disabled={!isStarKnown}
            onPress={starring.run}
          />
          <IconButton icon="share-outline" label="分享" onPress={share} />
        </>
      }
      foot={
        <View style={styles.foot}>
          <Button
            kind="soft"
            icon="phone-portrait-outline"
            title="应用内阅读"
            disabled={!url}
            onPress={() => url && openWebPage({ url, name: source_name || '原文' })}
            style={styles.inside}
          />
          <Button
            icon="globe-outline"
            title="查看原文"
            disabled={!url}
            onPress={() => url && openOutside(url)}
            style={styles.outside}
          />
        </View>
      }
    >
      <ScrollView contentContainerStyle={styles.page}>
        <Head article={article} />
        <Said article={article} />
      </ScrollView>
    </Screen>
  );
}

function Head({ article }: { article: SubscriptionContent }) {
  const { title, image_url, ai_category, ai_importance, source_name, source_icon } = article;
  const { accentText, softBackground } = usePalette();
  const facts = [
    source_name,
    getRelativeTime(article.published_at, { days: WEEK }),
    article.read_time_minutes && `${article.read_time_minutes} 分钟`,
    article.word_count && `${article.word_count} 字`,
  ];
  return (
    <>
      {image_url ? <Image source={{ uri: image_url }} resizeMode="cover" style={styles.cover} /> : null}
      <View style={styles.row}>
        {ai_category ? <Pill label={ai_category} color={accentText} fill={softBackground} /> : null}
        {(ai_importance ?? 0) > HOT ? (
          <Pill icon="flame" label="热点" color="#b91c1c" fill="#fee2e2" />
        ) : null}
      </View>
      <ThemedText type="title">{title}</ThemedText>
      <View style={styles.row}>
        {source_icon ? (
          <Image source={{ uri: source_icon }} style={styles.source} />
        ) : (
          <Text style={[styles.source, { backgroundColor: hashColor(source_name || '?') }]}>
            {[...(source_name || '?')][0]}
          </Text>
        )}
        <ThemedText type="hint" style={styles.facts}>
          {facts.filter(Boolean).join(' · ')}
        </ThemedText>
      </View>
    </>
  );
}

/** The server's own summary, then the source's. */
function Said({ article: { ai_summary, summary, ai_tags } }: { article: SubscriptionContent }) {
  const { mutedIcon, softBackground } = usePalette();
  if (!ai_summary && !summary)
    return <EmptyState icon="globe-outline" title="在应用内暂无摘要，点击下方查看原文" />;
  return (
    <>
      {ai_summary ? <Part icon="sparkles-outline" title="AI 为你总结" text={ai_summary} /> : null}
      {ai_tags.length ? (
        <View style={styles.row}>
          {ai_tags.map((tag) => (
            <Pill key={tag} label={tag} color={mutedIcon} fill={softBackground} />
          ))}
        </View>
      ) : null}
      {summary && summary !== ai_summary ? (
        <Part icon="document-text-outline" title="文章摘要" text={summary} />
      ) : null}
    </>
  );
}

function Part({ icon, title, text }: { icon: IconName; title: string; text: string }) {
  const { primary } = usePalette();
  return (
    <Card style={styles.part}>
      <View style={styles.partHead}>
        <Icon name={icon} size={16} color={primary} />
        <ThemedText type="heading">{title}</ThemedText>
      </View>
      <ThemedText style={styles.text}>{text}</ThemedText>
    </Card>
  );
}

const styles = StyleSheet.create({
  page: { gap: 14, padding: 16 },
  cover: { width: '100%', height: 220, borderRadius: 14 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  source: {
    width: 20,
    height: 20,
    borderRadius: 10,
    overflow: 'hidden',
    color: '#ffffff',
    fontSize: 11,
    lineHeight: 20,
    fontWeight: '700',
    textAlign: 'center',
  },
  facts: { flexShrink: 1 },
  part: { gap: 8, padding: 14 },
  partHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: { fontSize: 15, lineHeight: 24 },
  foot: { flexDirection: 'row', gap: 10 },
  inside: { flex: 4, paddingHorizontal: 8 },
  outside: { flex: 5 },
});
