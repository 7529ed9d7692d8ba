import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import { openSignIn } from '@/lib/navigation';
import { useEndedSignIn } from '@/lib/person';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { useTint } from '@/lib/theme/use-theme';

type Notice = { icon: IconName; text: string; signIn?: string };

/** What becomes of the answers, where they don't reach the server at once. */
export function PracticeNotice({ practice }: { practice: QuestionPractice }) {
  const ended = useEndedSignIn();
  const { color, fill: backgroundColor } = useTint({ color: '#92400e', fill: '#fef3c7' });
  const notice = noticeOf(practice, ended?.reason);
  if (!notice) return null;
  return (
    <View role="status" style={[styles.notice, { backgroundColor }]}>
      <Icon name={notice.icon} size={16} color={color} />
      <Text numberOfLines={3} style={[styles.text, { color }]}>
        {notice.text}
      </Text>
      {notice.signIn ? (
        <Tap onPress={openSignIn} style={styles.button}>
          <Text style={[styles.buttonText, { color }]}>{notice.signIn}</Text>
        </Tap>
      ) : null}
    </View>
  );
}

function noticeOf(practice: QuestionPractice, endedBecause?: string): Notice | null {
  const { keepsAnswers, unsyncedAnswerCount, timeIsOver, pendingSettlementElapsedSec, explainReviewMode } =
    practice;
  if (!keepsAnswers)
    return practice.loading || practice.places.length
      ? { icon: 'person-circle-outline', text: '未登录，答题记录不会保存', signIn: '去登录' }
      : null;
  if (endedBecause)
    return {
      icon: 'log-in-outline',
      text: `${endedBecause}。答题记录已存在本机，登录后继续同步`,
      signIn: '重新登录',
    };
  if (timeIsOver && pendingSettlementElapsedSec === null && !explainReviewMode)
    return { icon: 'hourglass-outline', text: '考试时间已到，不再接受作答，联网后自动交卷' };
  if (unsyncedAnswerCount)
    return {
      icon: 'cloud-offline-outline',
      text: `网络不佳，部分答题尚未同步到服务器·${unsyncedAnswerCount} 道答题未同步`,
    };
  return null;
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    paddingVertical: 6,
  },
  text: { flex: 1, fontSize: 12, lineHeight: 18 },
  button: { minHeight: 44, justifyContent: 'center', marginVertical: -6, paddingHorizontal: 8 },
  buttonText: { fontSize: 13, fontWeight: '700' },
});
