/*
 * Lists the questions of a bank page by page, each as a short text without HTML and a line of
 * details. usePages holds the loaded questions and the state of loading, from which the footer
 * picks a banner, a spinner, an empty state, a link for more or nothing. Rows are joined into one
 * block by rounding only the first and the last.
 */
import type { ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { EmptyState, Spinner, Tap, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { getQuestionBankItems, type QuestionBank } from '@/lib/api/question-banks';
import { usePages } from '@/lib/load';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * How many questions are asked for in one page.
 */
const AT_ONCE = 20;

type Props = {
  bank: QuestionBank;
  /** Above the list; `heading` only over questions. */
  header: ReactElement;
  heading: ReactElement;
};

/** The questions of a bank without chapters, to look at. */
export function QuestionPreview({ bank, header, heading }: Props) {
  const { cardBackground, border } = usePalette();
  const pages = usePages(getQuestionBankItems.orThrow, { bank_id: bank.id, limit: AT_ONCE });
  const { data = [], total = 0 } = pages;
  // The bank's own count goes first, and the total from the pages is used only when that is null
  // or undefined. The count decides on the heading and on further pages: with 45 questions and 20
  // loaded there is more to come, with 45 loaded there isn't.
  const count = bank.question_count ?? total;
  return (
    <FlatList
      data={data}
      keyExtractor={(item) => String(item.id)}
      contentContainerStyle={styles.page}
      ListHeaderComponent={
        <View style={styles.head}>
          {header}
          {count ? heading : null}
        </View>
      }
      ListFooterComponent={<More pages={pages} hasMore={data.length < count} />}
      renderItem={({ item, index }) => (
        <View
          style={[
            styles.row,
            { backgroundColor: cardBackground, borderColor: border },
            index === 0 && styles.first,
            index === data.length - 1 && styles.last,
          ]}
        >
          <ThemedText numberOfLines={2} style={styles.question}>
            {stripHtmlForPreview(item.question)}
          </ThemedText>
          <ThemedText type="hint">{questionMeta(item)}</ThemedText>
        </View>
      )}
    />
  );
}

type MoreProps = { pages: ReturnType<typeof usePages>; hasMore: boolean };

/**
 * The order of the checks matters, since each relies on those before it.
 */
function More({ pages, hasMore }: MoreProps) {
  const { data, error, reload, more, loadingMore } = pages;
  // Only a failure with nothing loaded takes the banner and starts over; a later one keeps the
  // rows and is handled by the link below.
  if (error && !data) return <ThemedErrorBanner message={error.message} onRetry={reload} />;
  // No data at this point means that the first page is still on its way, as a failure has been
  // dealt with above.
  if (!data || loadingMore) return <Spinner style={styles.more} />;
  if (!data.length) return <EmptyState icon="library-outline" title="暂无题目" />;
  if (!hasMore) return null;
  // After a failed page the same link serves as the retry: it calls more again, and only its words
  // change.
  return (
    <Tap onPress={more} style={styles.more}>
      <ThemedText type="link">{error ? '加载失败，点此重试' : '加载更多'}</ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, paddingBottom: 16 },
  head: { marginBottom: 12 },
  row: { gap: 6, padding: 14, borderTopWidth: StyleSheet.hairlineWidth },
  first: { borderTopWidth: 0, borderTopLeftRadius: 14, borderTopRightRadius: 14 },
  last: { borderBottomLeftRadius: 14, borderBottomRightRadius: 14 },
  question: { fontSize: 15, lineHeight: 22 },
  more: { height: 48, alignItems: 'center', justifyContent: 'center' },
});
