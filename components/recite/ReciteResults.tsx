/*
 * Sends a finished round's sessions as soon as the screen mounts, then shows the tally and how the
 * sending went. `left` steers the whole screen: null shows the spinner, an empty list means that
 * nothing remains to be sent, and a filled one offers a retry. A retry passes on just what the
 * last attempt left over.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Button, Icon, Screen, Spinner, ThemedText } from '@/components/ui';
import { goBack } from '@/lib/navigation';
import { type Rated, reportAll, type sessionsOf, tally } from '@/lib/recite/round';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * For the icon when something is left to send; the hint below it takes a darker tone from the
 * styles.
 */
const AMBER = '#f59e0b';
/**
 * Taken from what `sessionsOf` returns, so the two can't drift apart. The import is for the type
 * alone.
 */
type Sessions = ReturnType<typeof sessionsOf>;
/**
 * `rated` feeds the tally and `sessions` the sending. An empty `sessions` is shown as a round of
 * local sample cards.
 */
type Props = { rated: Rated[]; sessions: Sessions; onAgain: () => void };

/** How a round went, and whether it has reached the server. */
export function ReciteResults({ rated, sessions, onAgain }: Props) {
  const { primary } = usePalette();
  /** Null while they are on their way. */
  const [left, setLeft] = useState<Sessions | null>(null);
  // Going back to null takes the retry button off the screen while a sending runs. If two of five
  // sessions come back, `left` holds those two and the next press sends only them.
  async function send(which: Sessions) {
    setLeft(null);
    setLeft(await reportAll(which));
  }
  // An effect event, so the effect below can read `sessions` without listing it as a dependency.
  const sendFirst = useEffectEvent(() => {
    send(sessions);
  });
  // Runs on mounting only: rendering again with other `sessions` doesn't send them.
  useEffect(() => sendFirst(), []);
  // Mentioned only when it isn't zero, unlike the other three ratings, which show a 0 too.
  const skipped = tally(rated, 'skip');
  return (
    <Screen title="随机抽查">
      {left ? (
        <ScrollView contentContainerStyle={styles.page}>
          <Icon
            name={left.length ? 'alert-circle' : 'checkmark-done-circle'}
            size={72}
            color={left.length ? AMBER : primary}
          />
          <ThemedText type="title">本轮完成</ThemedText>
          <ThemedText>
            记住了 {tally(rated, 'good')} · 一般 {tally(rated, 'ok')} · 记不清 {tally(rated, 'forgot')}
            {skipped ? ` · 跳过 ${skipped}` : ''}
          </ThemedText>
          <ThemedText type="hint" style={[styles.center, left.length > 0 && styles.warning]}>
            {!sessions.length
              ? '本次为本地示例题，未上报学习记录'
              : left.length
                ? `部分同步失败，仍有 ${left.length} 个内容未写入，可稍后重试`
                : '学习记录已同步到云端'}
          </ThemedText>
          {left.length ? <Button title="重试同步" onPress={() => send(left)} style={styles.button} /> : null}
          <Button
            kind={left.length ? 'soft' : 'main'}
            title="再来一组"
            onPress={onAgain}
            style={styles.button}
          />
          <Button kind="soft" title="返回" onPress={goBack} style={styles.button} />
        </ScrollView>
      ) : (
        <>
          <Spinner size="large" style={styles.waiting} />
          <ThemedText type="hint" style={styles.center}>
            正在同步学习记录…
          </ThemedText>
        </>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: 'center', gap: 12, padding: 24, paddingTop: 56 },
  center: { textAlign: 'center' },
  warning: { color: '#b45309' },
  button: { alignSelf: 'stretch' },
  waiting: { marginTop: 140, marginBottom: 16 },
});
