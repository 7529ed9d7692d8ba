import { Redirect } from 'expo-router';
import { FeedbackPage } from '@/components/feedback/FeedbackPage';
import { sceneOf } from '@/lib/help/scenes';
import { useTextParam } from '@/lib/route-params';

/** Wishes for content are the board's. */
const ON_BOARD: Record<string, string> = { discover_course: 'course', discover_bank: 'bank' };

export default function FeedbackScreen() {
  const source = useTextParam('source');
  const draft = useTextParam('draft').trim();
  const preset = ON_BOARD[source];
  if (preset) return <Redirect href={{ pathname: '/my/content-requests', params: { preset } }} />;
  return <FeedbackPage source={sceneOf(source) ?? undefined} draft={draft} />;
}
