import { StyleSheet, View } from 'react-native';
import { Icon, IconButton, Pill, ThemedText } from '@/components/ui';
import { nodeKind } from '@/lib/courses/node-types';
import { outlineStatus } from '@/lib/courses/statuses';
import { resolveBiliParseBadge } from '@/lib/courses/video';
import { usePalette } from '@/lib/theme/use-theme';
import { RowFrame, type RowProps } from './RowFrame';

type Props = RowProps & { isPreview: boolean; isLocked: boolean; onPress: () => void };

/** A lesson of the outline: what it is, what is in it, and how far the learner is. */
export function LessonNodeComponent({ isPreview, isLocked, onPress, ...props }: Props) {
  const { mutedIcon } = usePalette();
  const { node } = props.row;
  const { pill } = nodeKind(node.node_type);
  const parsed = resolveBiliParseBadge(node);
  return (
    <RowFrame
      {...props}
      onPress={onPress}
      end={
        isLocked ? (
          <View role="img" aria-label="锁定章节" style={styles.lock}>
            <Icon name="lock-closed" size={16} color={mutedIcon} />
          </View>
        ) : (
          <IconButton
            icon="chevron-forward"
            label={`进入节点，${node.title}`}
            size={18}
            color={mutedIcon}
            onPress={onPress}
          />
        )
      }
    >
      <ThemedText numberOfLines={1} style={styles.title}>
        {node.title}
      </ThemedText>
      <View style={styles.meta}>
        {pill ? <Pill label={pill} color="#4338ca" fill="#e0e7ff" /> : null}
        <ThemedText type="hint" style={styles.count}>
          {node.item_count ?? 0} 个内容
        </ThemedText>
        {isPreview ? null : <Pill {...outlineStatus(node)} />}
        {parsed && !isPreview ? <Pill {...parsed} /> : null}
      </View>
    </RowFrame>
  );
}

const styles = StyleSheet.create({
  title: { fontSize: 15, fontWeight: '600' },
  meta: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  count: { fontSize: 12 },
  lock: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
