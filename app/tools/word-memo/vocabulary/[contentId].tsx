import { VocabularyPage } from '@/components/words/VocabularyPage';
import { WordScreen } from '@/components/words/WordScreen';

export default function WordMemoVocabularyScreen() {
  return <WordScreen title="词汇列表" page={VocabularyPage} />;
}
