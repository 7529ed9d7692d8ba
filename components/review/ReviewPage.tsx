import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { BottomSheet, Loaded, Screen, WaitingCards } from '@/components/ui';
import { backTo, bankAt } from '@/lib/navigation';
import type { Review } from '@/lib/question-bank/reviews';
import { type ReviewedBank, useReviewOfBank } from '@/lib/question-bank/use-review';
import { BankRows } from './BankRows';
import { NoBanks } from './NoBanks';
import { ReviewList, WAITING } from './ReviewList';

type Props = {
  review: Review;
  bankId: number | null;
  /** Which of the learner's banks can be gone to from here. */
  choice: (banks: ReviewedBank[]) => ReviewedBank[];
};

/** What there is to review in one bank, and the way to the others. */
export function ReviewPage({ review, bankId, choice }: Props) {
  const [isChoosing, setChoosing] = useState(false);
  const load = useReviewOfBank(review, bankId);
  const { bank, banks = [] } = load.data ?? {};
  const choices = choice(banks);
  const hasOthers = choices.some(({ id }) => id !== bank?.id);
  return (
    <Screen
      title={bank ? `${bank.title} · ${review.title}` : review.title}
      onBack={backTo(bankAt(bankId))}
      titleOpens={hasOthers ? { label: '切换题库', onPress: () => setChoosing(true) } : undefined}
    >
      <Loaded load={load} waiting={<WaitingCards heights={WAITING} />}>
        {({ bank }) => (bank ? <ReviewList key={bank.id} review={review} bankId={bank.id} /> : <NoBanks />)}
      </Loaded>
      <BottomSheet visible={isChoosing} onClose={() => setChoosing(false)} title="切换题库">
        <ScrollView>
          <BankRows
            banks={choices}
            tint={review}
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
