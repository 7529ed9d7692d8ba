import { UsualLook } from '@/components/flashcards/UsualLook';
import { ReviewPage } from '@/components/review/ReviewPage';
import { WrongHub } from '@/components/review/WrongHub';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { fullestFirst } from '@/lib/question-bank/use-review';
import { useLoneIdParam } from '@/lib/route-params';

export default function QuestionBankWrongPage() {
  const bankId = useLoneIdParam('id');
  if (bankId) return <ReviewPage review={REVIEWS.wrong} bankId={bankId} choice={fullestFirst} />;
  return (
    <UsualLook>
      <WrongHub />
    </UsualLook>
  );
}
