import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { BottomSheet, EmptyState, IconButton, Loaded, Screen, Spinner } from '@/components/ui';
import { openTab } from '@/lib/navigation';
import type { Review } from '@/lib/question-bank/reviews';
import { type ReviewedBank, useChosenBank, useReviewedBanks } from '@/lib/question-bank/use-review';
import { BankRows } from './BankRows';
import { ReviewList } from './ReviewList';

type Props = {
  review: Review;
  bankId: number | null;
  /** Which of the learner's banks can be gone to from here. */
  choice: (banks: ReviewedBank[]) => ReviewedBank[];
};

/** What there is to review in one bank, and the way to the others. */
export function ReviewPage(props: Props) {
  const banks = useReviewedBanks(props.review);
  if (banks.data) return <OneBank {...props} banks={banks.data} />;
  return (
    <Screen title={props.review.title}>
      <Loaded load={banks}>{() => null}</Loaded>
    </Screen>
  );
}

function OneBank({ review, bankId, choice, banks }: Props & { banks: ReviewedBank[] }) {
  const [isChoosing, setChoosing] = useState(false);
  const { bank, isWaiting } = useChosenBank(banks, bankId);
  const others = choice(banks);
  return (
    <Screen
      title={bank ? `${bank.title} · ${review.title}` : review.title}
      right={
        others.length > 1 ? (
          <IconButton icon="albums-outline" label="切换题库" onPress={() => setChoosing(true)} />
        ) : undefined
      }
    >
      {bank ? (
        <ReviewList key={bank.id} review={review} bankId={bank.id} />
      ) : isWaiting ? (
        <Spinner size="large" style={styles.waiting} />
      ) : (
        <NoBanks />
      )}
      <BottomSheet visible={isChoosing} onClose={() => setChoosing(false)} title="切换题库">
        <ScrollView>
          <BankRows
            banks={others}
            color={review.color}
            chosen={bank?.id}
            onOpen={({ id }) => {
              setChoosing(false);
              router.setParams({ id: String(id) });
            }}
          />
        </ScrollView>
      </BottomSheet>
    </Screen>
  );
}

export const NoBanks = () => (
  <EmptyState
    icon="albums-outline"
    title="暂无题库"
    description="先去市场添加吧"
    ctaLabel="去市场探索"
    onCtaPress={() => openTab({ pathname: '/(tabs)/explore', params: { tab: 'practice' } })}
  />
);

const styles = StyleSheet.create({ waiting: { flex: 1 } });
