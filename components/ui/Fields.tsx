import { createContext, useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSent } from '@/lib/sending';

const Sending = createContext(false);
export const useIsSending = () => useContext(Sending);

type Props = { busy: boolean; style?: StyleProp<ViewStyle>; children: React.ReactNode };

/** A form. While it is on its way nothing in it can be changed, and so nothing typed is lost with the answer. */
export function Fields({ busy, style, children }: Props) {
  useSent(busy);
  return (
    <Sending value={busy}>
      <View style={[style, busy && styles.still]}>{children}</View>
    </Sending>
  );
}

const styles = StyleSheet.create({ still: { pointerEvents: 'none' } });
