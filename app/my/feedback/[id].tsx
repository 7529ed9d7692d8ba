import { FeedbackDetail } from '@/components/feedback/FeedbackDetail';
import { useIdParam } from '@/lib/route-params';

export default function FeedbackDetailScreen() {
  return <FeedbackDetail id={useIdParam('id')} />;
}
