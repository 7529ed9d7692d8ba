import { WordbookPage } from '@/components/words/WordbookPage';
import { WordScreen } from '@/components/words/WordScreen';

export default function WordMemoBookScreen() {
  return <WordScreen title="词书" page={WordbookPage} />;
}
