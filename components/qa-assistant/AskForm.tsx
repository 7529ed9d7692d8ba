import { useNavigation } from 'expo-router';
import { QaAskForm } from '@/components/question-bank/QaAskForm';

/** Asks for a note on any question. It opens by itself only while the learner still waits here. */
export function AskForm({ onReady }: { onReady: (contentId: number) => void }) {
  const navigation = useNavigation();
  return (
    <QaAskForm
      variant="full"
      source="ai_tab"
      generateTitle="AI 答疑笔记"
      maxImages={4}
      waitForResult
      onContentReady={(contentId) => navigation.isFocused() && onReady(contentId)}
    />
  );
}
