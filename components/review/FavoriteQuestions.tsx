import { useState } from 'react';
import { View } from 'react-native';
import { Loaded, ThemedText } from '@/components/ui';
import { REVIEWS } from '@/lib/question-bank/reviews';
import {
  fullestFirst,
  type ReviewedBank,
  useChosenBank,
  useReviewedBanks,
} from '@/lib/question-bank/use-review';
import { BankRows } from './BankRows';
import { ReviewList } from './ReviewList';
import { NoBanks } from './ReviewPage';

const { favorites } = REVIEWS;

/** The starred questions of one bank, with the others to choose from above them. */
export function QuestionBankFavoritesPanel({ bankId }: { bankId: number | null }) {
  const load = useReviewedBanks(favorites);
  return <Loaded load={load}>{(banks) => <Panel banks={banks} bankId={bankId} />}</Loaded>;
}

function Panel({ banks, bankId }: { banks: ReviewedBank[]; bankId: number | null }) {
  const [picked, pick] = useState(bankId);
  const starred = fullestFirst(banks);
  const { bank, isWaiting } = useChosenBank(banks, picked, starred[0] ?? banks[0]);
  if (!bank) return isWaiting ? null : <NoBanks />;
  return (
    <ReviewList
      key={bank.id}
      review={favorites}
      bankId={bank.id}
      header={
        starred.length > 1 ? (
          <View style={{ gap: 10 }}>
            <ThemedText type="hint">选择题库</ThemedText>
            <BankRows
              banks={starred}
              color={favorites.color}
              chosen={bank.id}
              onOpen={({ id }) => pick(id)}
            />
          </View>
        ) : undefined
      }
    />
  );
}
