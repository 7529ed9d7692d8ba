import { StyleSheet, Text } from 'react-native';

type Props = { error: string | null; success?: string | false | null };

/** What came of the last press. */
export const SignInLine = ({ error, success }: Props) =>
  error ? (
    <Text role="alert" style={styles.error}>
      {error}
    </Text>
  ) : success ? (
    <Text role="status" style={styles.success}>
      {success}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  error: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: '#dc2626' },
  success: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: '#16a34a' },
});
