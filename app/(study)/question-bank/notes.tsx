import { ReviewPage } from '@/components/review/ReviewPage';
import { SignedIn } from '@/components/ui';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { useIdParam } from '@/lib/route-params';

const { notes } = REVIEWS;

export default function QuestionBankNotesPage() {
  const bankId = useIdParam('id');
  return (
    <SignedIn title={notes.title}>
      <ReviewPage review={notes} bankId={bankId} choice={(banks) => banks} />
    </SignedIn>
  );
}
