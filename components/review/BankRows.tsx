import { StyleSheet, View } from 'react-native';
import { Card, Icon, ListRow, ThemedText } from '@/components/ui';
import type { ReviewedBank } from '@/lib/question-bank/use-review';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  banks: ReviewedBank[];
  /** Stands on the number of marked questions. */
  color: string;
  chosen?: number;
  onOpen: (bank: ReviewedBank) => void;
};

/** Banks to choose from, each with how much there is to review in it. */
export function BankRows({ banks, color, chosen, onOpen }: Props) {
  const { accentText } = usePalette();
  return (
    <Card>
      {banks.map((bank, place) => (
        <ListRow
          key={bank.id}
          icon="albums-outline"
          title={bank.title}
          lines={2}
          divided={place > 0}
          right={
            <View style={styles.end}>
              <ThemedText style={[styles.count, { color }]}>{bank.marked} 道</ThemedText>
              {bank.id === chosen ? <Icon name="checkmark" size={18} color={accentText} /> : null}
            </View>
          }
          onPress={() => onOpen(bank)}
        />
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  end: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  count: { fontSize: 14, fontWeight: '600' },
});
