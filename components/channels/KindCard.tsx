/*
 * Draws a card for one kind of channel, to be used as one option of a radio group. The texts, icon
 * and colour come from a fixed table keyed by the kind. The card keeps no state: the parent says
 * whether it is active and reacts to the press. A second button beside the main area opens a
 * dialog with the longer explanation.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName, Tap, ThemedText } from '@/components/ui';
import type { ChannelForm } from '@/lib/channels/settings';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';

type Kind = ChannelForm['kind'];
/**
 * Keyed by the kind itself, so the type checker asks for an entry as soon as a kind is added. The
 * line breaks in about are part of the text and reach the dialog as they stand.
 */
const KINDS: Record<Kind, { icon: IconName; color: string; title: string; hint: string; about: string }> = {
  column: {
    icon: 'create-outline',
    color: '#D97706',
    title: '手动专栏',
    hint: '自己一期一期发',
    about: `由你自己一期一期发内容。

适合：
• 自创内容（学习笔记 / 行业分析 / 学习心得）
• 你想完全控制发布节奏
• 每一期都需要你亲自整理资料、题库

创建后通过频道详情页「新一期」按钮发布。`,
  },
  feed: {
    icon: 'flash-outline',
    color: '#0284C7',
    title: '自动订阅',
    hint: '机器人定期抓取',
    about: `由抓取机器人按你配置的信源（RSS / 网页 / B 站 / 公众号）自动汇总，定期出新一期。

适合：
• 行业资讯 / 招聘公告 / 实时快讯
• 信源固定、按时间顺序追更
• 不想每天手动整理

创建后可在下方设置抓取信源、关键词过滤、更新频率。`,
  },
};

/** One of the two kinds of channel, with what it is good for. */
export function KindCard({ kind, active, onPress }: { kind: Kind; active: boolean; onPress: () => void }) {
  const { icon, color, title, hint, about } = KINDS[kind];
  const { primary, softBackground, cardBackground, border, mutedIcon } = usePalette();
  // The two pressable areas are siblings in a plain View. Asking for help therefore doesn't also
  // choose the kind, and a screen reader meets a radio and a button apart.
  return (
    <View
      style={[
        styles.card,
        { borderColor: active ? primary : border, backgroundColor: active ? softBackground : cardBackground },
      ]}
    >
      <Tap
        role="radio"
        aria-checked={active}
        label={`${title}，${hint}`}
        onPress={onPress}
        style={styles.main}
      >
        <Icon name={icon} size={22} color={color} />
        <ThemedText style={styles.title}>{title}</ThemedText>
        <ThemedText type="hint" style={styles.hint}>
          {hint}
        </ThemedText>
      </Tap>
      <Tap label={`${title}是什么`} onPress={() => alert(title, about)} style={styles.about}>
        <Icon name="help-circle-outline" size={20} color={mutedIcon} />
      </Tap>
    </View>
  );
}

/**
 * The border is equally wide in both states and only its colour changes, so choosing a card moves
 * nothing. With flex 1, cards side by side share the row evenly.
 */
const styles = StyleSheet.create({
  card: { flex: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 2, borderRadius: 12 },
  main: { flex: 1, gap: 4, padding: 12, paddingRight: 0 },
  title: { fontSize: 15, fontWeight: '700' },
  hint: { fontSize: 12, lineHeight: 17 },
  about: { width: 36, alignItems: 'center' },
});
