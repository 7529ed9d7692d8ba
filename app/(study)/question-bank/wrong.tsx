import { ReviewPage } from '@/components/review/ReviewPage';
import { WrongHub } from '@/components/review/WrongHub';
import { SignedIn } from '@/components/ui';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { fullestFirst } from '@/lib/question-bank/use-review';
import { useLoneIdParam } from '@/lib/route-params';

const { wrong } = REVIEWS;

export default function QuestionBankWrongPage() {
  const bankId = useLoneIdParam('id');
  return (
    <SignedIn title={wrong.title}>
      {bankId ? <ReviewPage review={wrong} bankId={bankId} choice={fullestFirst} /> : <WrongHub />}
    </SignedIn>
  );
}
