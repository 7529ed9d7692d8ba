import { useFocusEffect } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { BankPage } from '@/components/question-bank/BankPage';
import {
  EmptyState,
  GuestLoginBanner,
  Loaded,
  Screen,
  ThemedErrorBanner,
  WaitingCards,
} from '@/components/ui';
import { isWithdrawn } from '@/lib/load';
import { goBack, openSignIn } from '@/lib/navigation';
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
              ? (message) => <Missing message={message} onRetry={page.content.reload} />
              : undefined
          }
        >
          {(content) => <BankPage key={id} {...content} page={page} />}
        </Loaded>
      ) : (
        <Missing message="缺少题库 ID" />
      )}
    </Screen>
  );
}

function Missing({ message, onRetry }: { message: string; onRetry?: () => void }) {
  const isGuest = useIsGuest();
  return (
    <View style={styles.missing}>
      {/* The bank can be there for somebody who is signed in. */}
      {isGuest && onRetry ? (
        <GuestLoginBanner onPress={openSignIn} style={styles.guest} />
      ) : (
        <ThemedErrorBanner message={message} onRetry={onRetry} />
      )}
      <EmptyState
        icon="library-outline"
        title={message}
        description="可能已被删除或暂不可访问"
        ctaLabel="返回"
        onCtaPress={goBack}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  missing: { paddingTop: 16 },
  guest: { marginHorizontal: 16 },
});
