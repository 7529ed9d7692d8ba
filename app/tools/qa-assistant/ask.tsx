import { router } from 'expo-router';
import { ScrollView, StyleSheet } from 'react-native';
import { AskForm } from '@/components/qa-assistant/AskForm';
import { NOTE_TITLE } from '@/components/qa-assistant/QaAssistantPage';
import { Screen } from '@/components/ui';

export default function QaAssistantAsk() {
  return (
    <Screen title="新建答疑">
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        <AskForm
          onReady={(contentId) =>
            router.replace({ pathname: '/text-content', params: { contentId, title: NOTE_TITLE } })
          }
        />
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { padding: 16 } });
