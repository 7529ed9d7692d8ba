import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { IconButton, Tap } from '@/components/ui';
import type { ChapterRow } from '@/lib/courses/chapters';
import { usePalette } from '@/lib/theme/use-theme';
import { EditButton } from './EditButton';

export type RowProps = {
  row: ChapterRow;
  isEditing: boolean;
  onFold: () => void;
  /** Where the learner may change it. */
  onEdit?: () => void;
};
type Props = RowProps & {
  onPress: () => void;
  /** Stands at the end, beside the buttons that every row may have. */
  end?: ReactNode;
  children: ReactNode;
};

const STEP = 14;
const DEEPEST = 5;

/** Something in the outline, as far in as it lies deep. */
export function RowFrame({ row, isEditing, onFold, onEdit, onPress, end, children }: Props) {
  const { mutedIcon } = usePalette();
  const { depth, hasMore, isOpen } = row;
  const fold = hasMore ? (
    <IconButton
      icon={isOpen ? 'chevron-down' : 'chevron-forward'}
      label={`${isOpen ? '收起小节' : '展开小节'}，${row.node.title}`}
      size={18}
      color={mutedIcon}
      onPress={onFold}
    />
  ) : null;
  return (
    <View style={[styles.row, { paddingLeft: 14 + Math.min(depth, DEEPEST) * STEP }]}>
      <Tap onPress={onPress} onLongPress={onEdit} delayLongPress={400} style={styles.words}>
        {children}
      </Tap>
      {end && fold}
      {isEditing && onEdit ? <EditButton onPress={onEdit} /> : null}
      {end ?? fold ?? <View style={styles.end} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
  end: { width: 44 },
  words: { flex: 1, gap: 5, paddingVertical: 10 },
});
