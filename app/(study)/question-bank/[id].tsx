import { useFocusEffect } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { BankPage } from '@/components/question-bank/BankPage';
import { Loaded, Missing, Screen, ThemedErrorBanner, WaitingCards } from '@/components/ui';
import { isWithdrawn } from '@/lib/load';
import { useIsGuest } from '@/lib/person';
import { recordQuestionBankOpened } from '@/lib/question-bank/last-opened';
import { useQuestionBank } from '@/lib/question-bank/use-question-bank';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function QuestionBankDetailPage() {
  const given = useTextParam('id');
  const id = useIdParam('id');
  const page = useQuestionBank(id);
  useFocusEffect(() => {
    recordQuestionBankOpened(given);
  });
  return (
    <Screen title={page.content.data?.bank.title || '题库详情'}>
      {id ? (
        <Loaded
          load={page.content}
          waiting={<WaitingCards heights={[120, 140, 180]} />}
          failed={
            isWithdrawn(page.content.error)
              ? (message) => <MissingBank message={message} onRetry={page.content.reload} />
              : undefined
          }
        >
          {(content) => <BankPage key={id} {...content} page={page} />}
        </Loaded>
      ) : (
        <MissingBank message="缺少题库 ID" />
      )}
    </Screen>
  );
}

type MissingBankProps = { message: string; onRetry?: () => void };

function MissingBank({ message, onRetry }: MissingBankProps) {
  const isGuest = useIsGuest();
  return (
    <View style={styles.missing}>
      {isGuest ? null : <ThemedErrorBanner message={message} onRetry={onRetry} />}
      <Missing icon="library-outline" title={message} />
    </View>
  );
}

const styles = StyleSheet.create({ missing: { paddingTop: 16 } });
