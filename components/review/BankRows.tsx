import { StyleSheet } from 'react-native';
import { Card, ListRow, ThemedText } from '@/components/ui';
import type { ReviewedBank } from '@/lib/question-bank/use-review';
import { type Tint, useTint } from '@/lib/theme/use-theme';

type Props = {
  banks: ReviewedBank[];
  /** Of the number of marked questions. */
  tint: Tint;
  chosen?: number;
  onOpen: (bank: ReviewedBank) => void;
};

/** Banks to choose from, each with how much there is to review in it. */
export function BankRows({ banks, tint, chosen, onOpen }: Props) {
  const { color } = useTint(tint);
  return (
    <Card>
      {banks.map((bank, place) => (
        <ListRow
          key={bank.id}
          icon="albums-outline"
          title={bank.title}
          lines={2}
          divided={place > 0}
          right={<ThemedText style={[styles.count, { color }]}>{bank.marked} 道</ThemedText>}
          end={bank.id === chosen ? 'checkmark' : undefined}
          onPress={() => onOpen(bank)}
        />
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({ count: { fontSize: 14, fontWeight: '600' } });
