import { WordReview } from '@/components/words/WordReview';
import { WordScreen } from '@/components/words/WordScreen';

export default function WordMemoReviewScreen() {
  return <WordScreen title="背单词" page={WordReview} />;
}
