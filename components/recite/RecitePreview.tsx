/*
 * Shows what a recite round can draw on and lets the learner settle its size before starting. The
 * page is built from the deck that `Loaded` passes in, while the size comes from a second load of
 * its own. Each change of size goes both into that load and through `keepSize`. One fitted count,
 * worked out from the size and the deck, is shown, stepped up and down, and finally given to
 * `onStart`.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Button,
  Card,
  Fields,
  Figure,
  Icon,
  IconButton,
  type IconName,
  Loaded,
  Screen,
  Tap,
  ThemedText,
} from '@/components/ui';
import { type Load, useLoad } from '@/lib/load';
import { countByKind, type ReviewCard } from '@/lib/recite/deck';
import { fitted, keepSize, keptSize, type RoundSize } from '@/lib/recite/size';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

/**
 * Each icon is also the React key of its row, so no two steps may share one.
 */
const STEPS: { icon: IconName; text: string }[] = [
  { icon: 'hand-left-outline', text: '点击卡片翻面查看答案或释义' },
  { icon: 'analytics-outline', text: '翻面后选择「记不清 / 一般 / 记住了」进入下一张' },
  { icon: 'play-skip-forward-outline', text: '右上角跳过记为「跳过」，会写入复习记录但不计为「不懂」' },
];

type Props = {
  /**
   * Used for the cards and also for its `reload`, which the button for another batch runs.
   */
  load: Load<ReviewCard[]>;
  /** Other cards are on their way. */
  isChanging: boolean;
  /**
   * Told the fitted number of cards, also when the learner wants all of them, so the caller
   * needn't know about `RoundSize`.
   */
  onStart: (count: number) => void;
};

/** What there is to be asked, and how much of it a round takes. */
export function RecitePreview({ load, isChanging, onStart }: Props) {
  const { accentText, text } = usePalette();
  // Kept apart from `load`: `Loaded` doesn't wait for it, and the default further down stands in
  // as long as it has no data.
  const size = useLoad(keptSize, {}, { once: true });
  const refreshing = useBusy(load.reload);
  // Either the caller is changing the cards or this page is reloading them. Both hold back the
  // start, so that no round begins on a deck about to be replaced.
  const isWaiting = isChanging || refreshing.busy;
  // The load is changed first, so the new size is on screen without waiting for `keepSize`, whose
  // result isn't used.
  const change = (next: RoundSize) => {
    size.change(() => next);
    keepSize(next);
  };
  return (
    <Screen title="随机背诵抽查">
      <Loaded load={load}>
        {(deck) => {
          const { flashcards, words } = countByKind(deck);
          // With no size at hand the round takes the whole deck. The 1 matters only once the
          // learner changes over to a fixed number.
          const wanted = size.data ?? { all: true, n: 1 };
          // Worked out anew on every render, so another deck gives another count while the size
          // the learner wished for stays as it was.
          const count = fitted(wanted, deck.length);
          return (
            <ScrollView contentContainerStyle={styles.page}>
              <Card style={styles.hero}>
                <ThemedText style={styles.dice}>🎲</ThemedText>
                <ThemedText type="title">准备抽查</ThemedText>
                <ThemedText type="hint">
                  从最近复习过的闪卡中随机出题；标题含「单词/词汇」等分组会在统计里算作单词。本轮结束后会同步学习记录到账号；联网失败时的本地示例题不会上报。
                </ThemedText>
              </Card>
              <Card style={styles.card}>
                <ThemedText type="heading">本组题量</ThemedText>
                <View style={styles.row}>
                  <Figure label="闪卡" value={flashcards} color={accentText} />
                  <Figure label="单词" value={words} color={accentText} />
                  <Figure label="合计" value={deck.length} color={text} />
                </View>
              </Card>
              {deck.length ? (
                <Fields busy={isWaiting}>
                  <SizeCard wanted={wanted} count={count} most={deck.length} onChange={change} />
                </Fields>
              ) : (
                <ThemedText type="hint">
                  暂无可抽查题目：请先在 App
                  里完成至少一轮闪卡学习（会上报复习记录），或检查网络后点「换一批题目」重试。
                </ThemedText>
              )}
              <Card style={styles.card}>
                <ThemedText type="heading">怎么复习</ThemedText>
                {STEPS.map(({ icon, text }) => (
                  <View key={icon} style={styles.step}>
                    <Icon name={icon} size={18} color={accentText} />
                    <ThemedText type="hint" style={styles.stepText}>
                      {text}
                    </ThemedText>
                  </View>
                ))}
              </Card>
              <Button title="开始复习" disabled={!deck.length || isWaiting} onPress={() => onStart(count)} />
              <Button kind="soft" title="换一批题目" busy={isWaiting} onPress={refreshing.run} />
            </ScrollView>
          );
        }}
      </Loaded>
    </Screen>
  );
}

/**
 * `wanted` is the learner's choice, `count` what it comes to with this deck, and `most` the number
 * of cards in the deck.
 */
type SizeProps = {
  wanted: RoundSize;
  count: number;
  most: number;
  onChange: (size: RoundSize) => void;
};

/**
 * Holds no state: every press hands a whole new size to `onChange`. The two buttons step from
 * `count`, not from the wanted `n`. With `n` at 30 and a `count` of 12, minus gives 11 at once,
 * where stepping from 30 would give 29 and seem to do nothing. Their limits keep a fixed number
 * between 1 and `most`. Changing over to all cards stores the present count as `n`, and changing
 * back fits that number to the deck again.
 */
function SizeCard({ wanted, count, most, onChange }: SizeProps) {
  const { all, n } = wanted;
  return (
    <Card style={styles.card}>
      <ThemedText type="heading">本轮复习</ThemedText>
      <ThemedText type="hint">
        {all
          ? `将随机复习本题池中的全部 ${most} 张（默认，可在下方改为指定张数）`
          : `将从本题池中随机抽取 ${count} 张（设定会记住，下次打开仍有效）`}
      </ThemedText>
      <View style={styles.stepper}>
        {all ? null : (
          <IconButton
            icon="remove"
            label="减少张数"
            disabled={count <= 1}
            onPress={() => onChange({ all, n: count - 1 })}
          />
        )}
        <ThemedText style={styles.count}>{all ? `全部 · ${most} 张` : `${count} 张`}</ThemedText>
        {all ? null : (
          <IconButton
            icon="add"
            label="增加张数"
            disabled={count >= most}
            onPress={() => onChange({ all, n: count + 1 })}
          />
        )}
      </View>
      <Tap
        onPress={() =>
          onChange(all ? { all: false, n: fitted({ all: false, n }, most) } : { all: true, n: count })
        }
        style={styles.link}
      >
        <ThemedText type="link">{all ? '改为指定张数（可记住为默认）' : '改为使用本题池全部卡片'}</ThemedText>
      </Tap>
    </Card>
  );
}

/**
 * The stepper's least height holds its row open when all cards are taken and the plus and minus
 * buttons are gone.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  hero: { alignItems: 'center', gap: 8, padding: 20 },
  dice: { fontSize: 40, lineHeight: 52 },
  card: { gap: 10, padding: 16 },
  row: { flexDirection: 'row' },
  step: { flexDirection: 'row', gap: 10 },
  stepText: { flex: 1 },
  stepper: { minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  count: { fontSize: 20, fontWeight: '700' },
  link: { alignSelf: 'center', paddingVertical: 4 },
});
