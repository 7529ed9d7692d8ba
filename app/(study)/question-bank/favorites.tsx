import { QuestionBankFavoritesPanel } from '@/components/review/FavoriteQuestions';
import { Screen } from '@/components/ui';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { useIdParam } from '@/lib/route-params';

export default function QuestionBankFavoritesPage() {
  const bankId = useIdParam('id');
  return (
    <Screen title={REVIEWS.favorites.title}>
      <QuestionBankFavoritesPanel key={bankId} bankId={bankId} />
    </Screen>
  );
}
