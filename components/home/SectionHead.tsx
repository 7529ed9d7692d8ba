import { StyleSheet, View } from 'react-native';
import { Tap, ThemedText } from '@/components/ui';

type Props = { title: string; link?: string; onPress?: () => void };

/** Heads a part of the home tab, with the way to all of it. */
export const SectionHead = ({ title, link, onPress }: Props) => (
  <View style={styles.head}>
    <ThemedText type="heading">{title}</ThemedText>
    {link ? (
      <Tap onPress={onPress}>
        <ThemedText type="hint">{link}</ThemedText>
      </Tap>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  head: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
  },
});
