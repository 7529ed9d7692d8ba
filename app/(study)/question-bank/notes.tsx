import { ReviewPage } from '@/components/review/ReviewPage';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { useIdParam } from '@/lib/route-params';

export default function QuestionBankNotesPage() {
  return <ReviewPage review={REVIEWS.notes} bankId={useIdParam('id')} choice={(banks) => banks} />;
}
