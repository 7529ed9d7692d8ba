/*
 * Draws the rows of a folder: ChildRow for a subfolder, ContentRow for a content, both through the
 * shared Row. The two wrappers turn their data into a mark, a title and a line of text, and decide
 * what a tap does. Row takes a missing onPress as locked and then draws a flat row with a pill
 * instead of something to press. childRowOf prepares the data of a subfolder's row from a folder
 * with counts.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, RemoveButton, Tap, ThemedText } from '@/components/ui';
import { getFormatLabel } from '@/lib/library/formats';
import { folderSize } from '@/lib/library/titles';
import { toBin } from '@/lib/removal';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { FormatMark, HomeSourceMaterialLeadingMark } from './LeadingMark';

/**
 * size is finished text, not a number.
 */
export type FolderChildRow = { id: number; title: string; size: string };
export type FolderContentRow = {
  id: number;
  title: string;
  description?: string | null;
  /**
   * Its presence is also how FolderKnowledgePreview tells a content from a subfolder.
   */
  formatKey: string;
  previewUri: string | null;
  /** False for what opens only once the folder is claimed. */
  unlocked?: boolean;
  publishedIn?: string | null;
};

type Child = { id: number; title: string; contents_count?: number; children_count?: number };

/**
 * counts gathers what is left besides id and title. When folderSize gives back an empty text, the
 * line reads 0 项内容 instead of staying blank.
 */
export const childRowOf = ({ id, title, ...counts }: Child): FolderChildRow => ({
  id,
  title,
  size: folderSize(counts, '项内容') || '0 项内容',
});

type ChildProps = { row: FolderChildRow; onOpen: (row: FolderChildRow) => void };

export const ChildRow = ({ row, onOpen }: ChildProps) => (
  <Row mark={<FormatMark format="folder" />} title={row.title} line={row.size} onPress={() => onOpen(row)} />
);

type ContentProps = {
  row: FolderContentRow;
  onOpen: (row: FolderContentRow) => void;
  /** Without it the row stays. */
  onDelete?: (row: FolderContentRow) => Promise<unknown>;
};

/**
 * The line joins format label and description with a dot; filter drops an empty one, so a content
 * without a description shows its label and no stray dot. The result of toBin is spread onto the
 * remove button, and the title set after it wins over one in that result.
 */
export function ContentRow({ row, onOpen, onDelete }: ContentProps) {
  // unlocked defaults to true, so a row that doesn't say is open.
  const { title, description, formatKey, previewUri, unlocked = true, publishedIn } = row;
  return (
    <Row
      mark={<HomeSourceMaterialLeadingMark content_format={formatKey} previewUri={previewUri} />}
      title={title}
      line={[getFormatLabel(formatKey), description].filter(Boolean).join(' · ')}
      onPress={unlocked ? () => onOpen(row) : undefined}
      end={
        onDelete ? (
          <RemoveButton {...toBin(`「${title}」`, () => onDelete(row), publishedIn)} title="删除内容" />
        ) : undefined
      }
    />
  );
}

type RowProps = {
  mark: ReactNode;
  title: string;
  line: string;
  /** Without it the row is locked. */
  onPress?: () => void;
  /**
   * Takes the place of the arrow at the right.
   */
  end?: ReactNode;
};

function Row({ mark, title, line, onPress, end }: RowProps) {
  const { cardBackground, text, mutedIcon } = usePalette();
  // Read for open rows too, because hooks must run in the same order on each render and onPress
  // can come or go.
  const lockedBackground = useThemeColor({ light: '#f8fafc', dark: '#14171b' }, 'background');
  // Shared by both branches below, so that a locked and an open row keep the same layout.
  const main = (
    <>
      <View style={styles.mark}>{mark}</View>
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={[styles.title, { color: onPress ? text : '#64748b' }]}>
          {title}
        </ThemedText>
        <ThemedText type="hint" numberOfLines={1} style={styles.line}>
          {line}
        </ThemedText>
      </View>
    </>
  );
  // end is left out here, so a locked content has no remove button even where onDelete is given.
  if (!onPress)
    return (
      <View style={[styles.row, styles.main, styles.locked, { backgroundColor: lockedBackground }]}>
        {main}
        <LockPill />
      </View>
    );
  // end stands beside the Tap, not inside it, so that pressing it doesn't open the row as well.
  return (
    <View style={[styles.row, { backgroundColor: cardBackground }]}>
      <Tap label={`${title}，${line}`} onPress={onPress} style={styles.main}>
        {main}
        {end ? null : <Icon name="chevron-forward" size={18} color={mutedIcon} />}
      </Tap>
      {end}
    </View>
  );
}

function LockPill() {
  const { mutedIcon, border } = usePalette();
  return (
    <View style={[styles.pill, { backgroundColor: border }]}>
      <Icon name="lock-closed" size={11} color={mutedIcon} />
      <ThemedText type="hint" style={styles.pillText}>
        领取后查看
      </ThemedText>
    </View>
  );
}

/**
 * The padding sits in main and not in row, so the part that can be pressed reaches the row's
 * edges.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 66, marginBottom: 8, borderRadius: 12 },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  locked: { opacity: 0.92 },
  mark: { width: 42, alignItems: 'center' },
  words: { flex: 1, gap: 3 },
  title: { fontSize: 15, lineHeight: 20, fontWeight: '500' },
  line: { fontSize: 12, lineHeight: 16 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderRadius: 10,
    paddingHorizontal: 8,
    paddingVertical: 3,
  },
  pillText: { fontSize: 11, lineHeight: 15 },
});
