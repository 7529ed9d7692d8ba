import { StyleSheet } from 'react-native';
import { ThemedText } from '@/components/ui';
import { RowFrame, type RowProps } from './RowFrame';

/** A directory within a chapter. */
export const DirectoryRow = (props: RowProps) => (
  <RowFrame {...props} onPress={props.onFold}>
    <ThemedText type="hint" numberOfLines={1} style={styles.title}>
      {props.row.node.title}
    </ThemedText>
  </RowFrame>
);

const styles = StyleSheet.create({ title: { fontSize: 13, fontWeight: '700' } });
