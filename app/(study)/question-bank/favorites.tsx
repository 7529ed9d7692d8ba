import { router } from 'expo-router';
import { QuestionBankFavoritesPanel } from '@/components/review/FavoriteQuestions';
import { Screen, SignedIn } from '@/components/ui';
import { backTo, bankAt } from '@/lib/navigation';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { useIdParam } from '@/lib/route-params';

const { title } = REVIEWS.favorites;

export default function QuestionBankFavoritesPage() {
  const bankId = useIdParam('id');
  return (
    <SignedIn title={title}>
      <Screen title={title} onBack={backTo(bankAt(bankId))}>
        <QuestionBankFavoritesPanel
          key={bankId}
          bankId={bankId}
          onChoose={(id) => router.setParams({ id: String(id) })}
        />
      </Screen>
    </SignedIn>
  );
}
