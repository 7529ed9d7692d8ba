import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { HomeQuizListLeadIcon } from '@/components/library/LeadingMark';
import {
  Card,
  ChipRow,
  EmptyState,
  Icon,
  ListRow,
  ListRowSkeleton,
  Loaded,
  Tap,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import type { QuestionBank } from '@/lib/api/question-banks';
import { isAwaited, type Load } from '@/lib/load';
import { formatQuestionBankCardTaxonomy } from '@/lib/question-bank/categories';
import { categoryOf, categoryOptions, type LastBank } from '@/lib/question-bank/my-banks';
import { exploreBanks, openBank, openOwnBanks } from '@/lib/question-bank/open-bank';
import { usePalette } from '@/lib/theme/use-theme';
import { BanksOverview } from './BanksOverview';

const FEW = 3;

/** The learner's banks by category, the first few unless all are asked for, and the ways to more. */
export function MyBanks({ banks, last }: { banks: Load<QuestionBank[]>; last?: LastBank }) {
  const refreshControl = usePullToRefresh(banks.reload);
  const [category, setCategory] = useState<string | null>(null);
  const [showsAll, setShowsAll] = useState(false);
  const all = banks.data ?? [];
  const options = categoryOptions(all);
  const chosen = all.filter((bank) => category === null || categoryOf(bank) === category);
  return (
    <FlatList
      data={showsAll ? chosen : chosen.slice(0, FEW)}
      keyExtractor={({ id }) => String(id)}
      refreshControl={refreshControl}
      contentContainerStyle={styles.page}
      ListHeaderComponent={
        <View style={styles.head}>
          <BanksOverview load={banks} last={last} />
          <Heading count={all.length} />
          {options.length ? (
            <ChipRow filled inset={16} options={options} value={category} onChange={setCategory} />
          ) : null}
        </View>
      }
      ListEmptyComponent={all.length ? null : <NoBanks banks={banks} />}
      ListFooterComponent={
        <View style={styles.foot}>
          {chosen.length > FEW ? (
            <Fold isOpen={showsAll} count={chosen.length} onPress={() => setShowsAll(!showsAll)} />
          ) : null}
          {isAwaited(banks) ? null : <Explore />}
        </View>
      }
      renderItem={({ item }) => (
        <Card>
          <ListRow
            left={<HomeQuizListLeadIcon />}
            title={item.title}
            subtitle={`${formatQuestionBankCardTaxonomy(item)} · ${item.question_count ?? 0} 题`}
            onPress={() => openBank(item)}
          />
        </Card>
      )}
    />
  );
}

function Heading({ count }: { count: number }) {
  const { accentText } = usePalette();
  return (
    <View style={styles.heading}>
      <ThemedText type="heading">我的题库</ThemedText>
      <ThemedText type="hint" style={styles.count}>
        {count || ''}
      </ThemedText>
      {count ? (
        <Tap onPress={openOwnBanks} style={styles.link}>
          <ThemedText type="link" style={styles.linkText}>
            查看全部
          </ThemedText>
          <Icon name="chevron-forward" size={14} color={accentText} />
        </Tap>
      ) : null}
    </View>
  );
}

const NONE = {
  icon: 'library-outline',
  title: '还没有题库',
  description: '去发现题库，开启第一次刷题',
  ctaLabel: '去发现页逛逛',
  onCtaPress: exploreBanks,
} as const;

function NoBanks({ banks }: { banks: Load<QuestionBank[]> }) {
  const { cardBackground, border } = usePalette();
  if (banks.data)
    return (
      <Card>
        <EmptyState {...NONE} />
      </Card>
    );
  const row = <ListRowSkeleton backgroundColor={cardBackground} lineColor={border} />;
  return (
    <View style={banks.error ? styles.failed : null}>
      <Loaded
        load={banks}
        waiting={
          <>
            {row}
            {row}
          </>
        }
      >
        {() => null}
      </Loaded>
    </View>
  );
}

function Fold({ isOpen, count, onPress }: { isOpen: boolean; count: number; onPress: () => void }) {
  const { accentText } = usePalette();
  return (
    <Tap aria-expanded={isOpen} onPress={onPress} style={styles.fold}>
      <ThemedText type="link" style={styles.linkText}>
        {isOpen ? '收起' : `展开全部 ${count} 个`}
      </ThemedText>
      <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={accentText} />
    </Tap>
  );
}

function Explore() {
  const { primary } = usePalette();
  return (
    <Card>
      <ListRow
        left={
          <View style={[styles.compass, { backgroundColor: `${primary}14` }]}>
            <Icon name="compass-outline" size={24} color={primary} />
          </View>
        }
        title="去发现更多题库"
        subtitle="浏览全部分类 · 添加或导入新题库"
        onPress={exploreBanks}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, padding: 16 },
  head: { gap: 12 },
  heading: { marginTop: 8, flexDirection: 'row', alignItems: 'baseline', gap: 6 },
  count: { flex: 1 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  linkText: { fontSize: 13 },
  // The banner keeps a distance of its own from the edges.
  failed: { marginHorizontal: -16 },
  foot: { gap: 10 },
  fold: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4 },
  compass: { width: 42, height: 42, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
