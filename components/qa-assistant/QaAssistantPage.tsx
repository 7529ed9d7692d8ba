/*
 * Puts a form for asking the AI on top of a searchable, paged list of earlier explanations. The
 * chosen source and the calmed search text form the query of useCursorPages, whose result feeds
 * the list, its empty state and its footer. A finished answer reloads the list and opens itself.
 * Guests keep the form but get a sign-in banner in place of the search and the history.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import {
  Card,
  ChipRow,
  GuestLoginBanner,
  Icon,
  ListFoot,
  Pill,
  Screen,
  SearchField,
  Spinner,
  Tap,
  ThemedErrorBanner,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import type { QaExplainHistoryItem } from '@/lib/api/generation';
import { studyApi } from '@/lib/api/study';
import { useCursorPages } from '@/lib/load';
import { openSignIn } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { openExplanation } from '@/lib/question-bank/explanations';
import { usePalette } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';
import { useCalmed } from '@/lib/use-calmed';
import { AskForm } from './AskForm';

/**
 * The value ai_tab is the same source that AskForm gives to its questions, so that chip and the
 * form must change together.
 */
const SOURCES = [
  { value: 'all', label: '全部' },
  { value: 'ai_tab', label: 'AI 创作' },
  { value: 'question_bank', label: '题库' },
] as const;
export const NOTE_TITLE = 'AI 讲解';

/** Asks the AI about a question, over all that it has explained before. */
export function QaAssistantPage() {
  // Only null counts as a guest. Any other falsy value also holds the query back, but shows the
  // search field and a spinner in place of the banner.
  const person = usePerson();
  const [source, setSource] = useState<(typeof SOURCES)[number]['value']>('all');
  const [typed, type] = useState('');
  // Trimming comes before calming, so a space typed at the end leaves the query as it was.
  const q = useCalmed(typed.trim(), 300);
  // Without a person, false takes the place of a query. An empty search becomes undefined, so the
  // request carries no search text rather than an empty one.
  const history = useCursorPages(
    studyApi.listQaExplainHistory,
    person ? { source, q: q || undefined, limit: 20 } : false,
    { keep: true },
  );
  const { data, error, reload, hasMore, more, moreFailed } = history;
  const refreshControl = usePullToRefresh(reload);
  // The header is passed as an element. A component function written inline would be a new type on
  // each render, and remounting it would cost the search field its focus. Scrolling to the end
  // asks for no further page once one has failed. When the list is empty, data is checked before
  // the error, so a failed reload over an empty history still shows the hint.
  return (
    <Screen title="答疑助手">
      <FlatList
        data={data ?? []}
        keyExtractor={({ content_id }) => String(content_id)}
        renderItem={({ item }) => <Note note={item} />}
        refreshControl={refreshControl}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        onEndReached={() => hasMore && !moreFailed && more()}
        onEndReachedThreshold={0.25}
        contentContainerStyle={styles.page}
        ListHeaderComponent={
          <View style={styles.head}>
            <AskForm
              onReady={(contentId) => {
                // The reload is not awaited, so the new note opens at once while the list behind
                // it catches up.
                reload();
                openExplanation(contentId, NOTE_TITLE);
              }}
            />
            {person === null ? (
              <GuestLoginBanner onPress={openSignIn} />
            ) : (
              <>
                <SearchField placeholder="搜索标题或问题" value={typed} onChange={type} />
                <ChipRow options={SOURCES} value={source} onChange={setSource} />
              </>
            )}
          </View>
        }
        ListEmptyComponent={
          person === null ? null : data ? (
            <ThemedText type="hint" style={styles.empty}>
              暂无答疑记录，在上方输入题目或上传图片开始提问。
            </ThemedText>
          ) : error ? (
            <ThemedErrorBanner message={error.message} onRetry={reload} />
          ) : (
            <Spinner style={styles.empty} />
          )
        }
        ListFooterComponent={<ListFoot load={history} />}
      />
    </Screen>
  );
}

/**
 * One earlier explanation as a card that opens it. The original question, the learner's own
 * question and the category are each left out when blank.
 */
function Note({ note }: { note: QaExplainHistoryItem }) {
  const { content_id, title, source_label, question_category_label, updated_at } = note;
  // The question's preview comes first and the context text stands in when it is missing or only
  // spaces.
  const stem = note.question_stem_preview?.trim() || note.context_text_preview?.trim();
  const asked = note.user_question_preview?.trim();
  const category = question_category_label?.trim();
  const { accentText, softBackground, mutedIcon } = usePalette();
  // Without a title, the card reads AI 答疑笔记 but the opened page is given NOTE_TITLE.
  return (
    <Card>
      <Tap
        label={title || 'AI 答疑笔记'}
        onPress={() => openExplanation(content_id, title || NOTE_TITLE)}
        style={styles.note}
      >
        <View style={styles.words}>
          <Pill
            label={source_label || '答疑'}
            color={accentText}
            fill={softBackground}
            style={styles.source}
          />
          <ThemedText numberOfLines={2} style={styles.title}>
            {title || 'AI 答疑笔记'}
          </ThemedText>
          {stem ? (
            <ThemedText numberOfLines={3} style={styles.stem}>
              原题　{category ? `〔${category}〕` : ''}
              {stem}
            </ThemedText>
          ) : null}
          {asked ? (
            <ThemedText type="hint" numberOfLines={2}>
              追问　{asked}
            </ThemedText>
          ) : null}
          <ThemedText type="hint" style={styles.time}>
            {shortTime(updated_at)}
          </ThemedText>
        </View>
        <Icon name="chevron-forward" size={18} color={mutedIcon} />
      </Tap>
    </Card>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, padding: 16 },
  head: { gap: 12, marginBottom: 2 },
  empty: { paddingVertical: 32, textAlign: 'center' },
  note: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 14 },
  words: { flex: 1, gap: 6 },
  source: { alignSelf: 'flex-start' },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600' },
  stem: { fontSize: 13, lineHeight: 20 },
  time: { fontSize: 12 },
});
