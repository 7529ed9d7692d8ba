import { StyleSheet, View } from 'react-native';
import { Card, Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import { listHomeSuggestionFeed } from '@/lib/api/home';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { openSuggestion, suggestionCaption, suggestionTime } from '@/lib/home/suggestions';
import { isAwaited, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { usePalette } from '@/lib/theme/use-theme';

const openAll = () => openPath('/companion-feed');

/** One thing that the learner could do next. */
export function SuggestionCard() {
  const person = usePerson();
  const isGuest = person === null;
  const { primary, accentText } = usePalette();
  const load = useLoad(
    listHomeSuggestionFeed,
    Boolean(person) && !IS_ANDROID_TEMP && { limit: 5, bump_view: true },
  );
  const [suggestion] = load.data ?? [];
  const isWaiting = !isGuest && isAwaited(load);
  if (IS_ANDROID_TEMP || !(isGuest || isWaiting || suggestion)) return null;

  const act = () => {
    if (!suggestion || !openSuggestion(suggestion)) openAll();
  };
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Icon name="sparkles" size={16} color={primary} />
        <ThemedText style={styles.title}>{suggestionCaption(suggestion)}</ThemedText>
        <ThemedText type="hint" style={styles.time}>
          {suggestionTime(suggestion?.created_at)}
        </ThemedText>
        <View style={styles.space} />
        <Tap onPress={act} style={styles.go}>
          <ThemedText type="link" style={styles.goText}>
            去看看
          </ThemedText>
          <Icon name="chevron-forward" size={14} color={accentText} />
        </Tap>
      </View>
      <Tap onPress={openAll} style={styles.body}>
        {isWaiting ? (
          <View style={styles.waiting}>
            <Spinner />
            <ThemedText type="hint">AI 正在分析你的学习情况...</ThemedText>
          </View>
        ) : (
          <ThemedText numberOfLines={2} style={styles.text}>
            {suggestion?.text ?? '登录后可使用完整功能哦'}
          </ThemedText>
        )}
      </Tap>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 16, marginBottom: 14, paddingHorizontal: 14, paddingBottom: 12 },
  head: { minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { fontSize: 14, fontWeight: '700' },
  time: { fontSize: 12 },
  space: { flex: 1 },
  go: { flexDirection: 'row', alignItems: 'center' },
  goText: { fontSize: 13 },
  body: { minHeight: 44 },
  text: { fontSize: 14, lineHeight: 22 },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
});
