import { Link } from 'expo-router';
import { StyleSheet } from 'react-native';
import { ThemedText, ThemedView } from '@/components/ui';

export default function ModalScreen() {
  return (
    <ThemedView style={styles.page}>
      <ThemedText type="title">This is a modal</ThemedText>
      <Link href="/" dismissTo>
        <ThemedText type="link">Go to home screen</ThemedText>
      </Link>
    </ThemedView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 20 },
});
