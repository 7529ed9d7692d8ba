/*
 * Draws a section that folds, with buttons to the learner's wrong questions, favourites and notes,
 * and one to export. The first three come from a table that ties each button to a page and to the
 * field of the counts that fills its badge. Export has neither and calls back to the parent
 * instead. Until counts are passed in, the buttons work without badges.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap, ThemedText } from '@/components/ui';
import type { ReviewCounts } from '@/lib/api/question-banks';
import { openPath } from '@/lib/navigation';
import type { Screen } from '@/lib/screens';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';

/**
 * The counts of one entry, as ReviewCounts maps strings to them.
 */
type Counts = ReviewCounts[string];
type Tool = { title: string; icon: IconName; tint: string };

/**
 * Adding a list takes only a row here. The page also serves as the React key, so no two rows may
 * share one.
 */
const LISTS: (Tool & { count: keyof Counts; page: Screen })[] = [
  {
    title: '错题本',
    icon: 'close-circle-outline',
    tint: '#ef4444',
    count: 'wrong',
    page: '/question-bank/wrong',
  },
  {
    title: '收藏夹',
    icon: 'star-outline',
    tint: '#f59e0b',
    count: 'favorite',
    page: '/question-bank/favorites',
  },
  {
    title: '笔记',
    icon: 'document-text-outline',
    tint: '#8b5cf6',
    count: 'notes',
    page: '/question-bank/notes',
  },
];
const EXPORT: Tool = { title: '导出', icon: 'download-outline', tint: '#2563eb' };

type Props = { bankId: number; counts?: Counts; onExport: () => void };

/** What a learner comes back to in a bank, each with how much there is of it. */
export function ReviewTools({ bankId, counts, onExport }: Props) {
  const { mutedIcon } = usePalette();
  // Starts unfolded. The state lives in the component, so it is open again after a remount.
  const [isOpen, setOpen] = useState(true);
  return (
    <View style={styles.section}>
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.heading}>
        <ThemedText type="label">刷题复习</ThemedText>
        <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={16} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <View style={styles.tools}>
          {LISTS.map(({ count, page, ...tool }) => (
            <ToolButton
              key={page}
              {...tool}
              count={counts?.[count]}
              onPress={() => openPath(page, { id: String(bankId) })}
            />
          ))}
          <ToolButton {...EXPORT} onPress={onExport} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * A missing count is taken as 0, which hides the badge and leaves the number out of the label.
 * From 1000 on the badge reads 999+, while the label keeps the exact number: 1200 gives 错题本，1200.
 */
function ToolButton({
  title,
  icon,
  tint,
  count = 0,
  onPress,
}: Tool & { count?: number; onPress: () => void }) {
  // Two hex digits of opacity, appended to the tint: #ef4444 becomes #ef444414 in light mode,
  // about 8 percent, and ends in 20 in dark mode, about 13 percent. This works only as long as
  // tints are written with six digits.
  const backdrop = useColorScheme() === 'dark' ? '20' : '14';
  return (
    <Tap label={count ? `${title}，${count}` : title} onPress={onPress} style={styles.tool}>
      <View style={[styles.backdrop, { backgroundColor: tint + backdrop }]}>
        <Icon name={icon} size={22} color={tint} />
      </View>
      {count > 0 ? (
        <Text style={[styles.badge, { backgroundColor: tint }]}>{count > 999 ? '999+' : count}</Text>
      ) : null}
      <ThemedText style={styles.label}>{title}</ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  section: { gap: 12 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 4, alignSelf: 'flex-start' },
  tools: { flexDirection: 'row' },
  tool: { flex: 1, alignItems: 'center', gap: 6 },
  backdrop: { width: 44, height: 44, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    top: -6,
    left: '50%',
    marginLeft: 8,
    minWidth: 18,
    overflow: 'hidden',
    borderRadius: 9,
    paddingHorizontal: 5,
    fontSize: 11,
    lineHeight: 18,
    fontWeight: '600',
    textAlign: 'center',
    color: '#ffffff',
  },
  label: { fontSize: 12 },
});
