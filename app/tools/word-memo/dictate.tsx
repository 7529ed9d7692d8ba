import { WordDictation } from '@/components/words/WordDictation';
import { WordScreen } from '@/components/words/WordScreen';

export default function WordMemoDictateScreen() {
  return <WordScreen title="听写" page={WordDictation} />;
}
