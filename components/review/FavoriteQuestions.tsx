import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Loaded, ThemedText, WaitingCards } from '@/components/ui';
import { REVIEWS } from '@/lib/question-bank/reviews';
import { fullestFirst, useReviewOfBank } from '@/lib/question-bank/use-review';
import { BankRows } from './BankRows';
import { NoBanks } from './NoBanks';
import { ReviewList, WAITING } from './ReviewList';

const { favorites } = REVIEWS;

type Props = {
  /** Without one it begins with the bank that has the most stars. */
  bankId: number | null;
  onChoose?: (bankId: number) => void;
};

/** The starred questions of one bank, with the others to choose from above them. */
export function QuestionBankFavoritesPanel({ bankId, onChoose }: Props) {
  const [chosen, choose] = useState(bankId);
  const load = useReviewOfBank(favorites, chosen, (banks) => fullestFirst(banks)[0] ?? banks[0]);
  // It stays there when another bank has more of them by now.
  if (!chosen && load.data?.bank) choose(load.data.bank.id);
  return (
    <Loaded load={load} waiting={<WaitingCards heights={WAITING} />}>
      {({ bank, banks }) => {
        if (!bank) return <NoBanks />;
        const starred = fullestFirst(banks);
        const hasOthers = starred.some(({ id }) => id !== bank.id);
        const isListed = hasOthers && starred.some(({ id }) => id === bank.id);
        const header = (
          <View style={styles.banks}>
            {hasOthers ? (
              <>
                <ThemedText type="hint">选择题库</ThemedText>
                <BankRows
                  banks={starred}
                  tint={favorites}
                  chosen={bank.id}
                  onOpen={({ id }) => {
                    choose(id);
                    onChoose?.(id);
                  }}
                />
              </>
            ) : null}
            {isListed ? null : <ThemedText type="hint">{bank.title}</ThemedText>}
          </View>
        );
        return <ReviewList key={bank.id} review={favorites} bankId={bank.id} header={header} />;
      }}
    </Loaded>
  );
}

const styles = StyleSheet.create({ banks: { gap: 10 } });
