import { StyleSheet, View, type ViewProps } from 'react-native';

/** As wide as lines are still easy to read. */
export const COLUMN = 760;

/** Keeps what it holds in the middle of a wide window. */
export const Column = ({ style, ...rest }: ViewProps) => <View style={[styles.column, style]} {...rest} />;

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: COLUMN, alignSelf: 'center' },
});
