import { useContext, useEffect, useState } from 'react';
import {
  Keyboard,
  KeyboardAvoidingView,
  type KeyboardAvoidingViewProps,
  type KeyboardEventName,
} from 'react-native';
import { useSafeAreaInsets } from './safe-area';
import { ZoomContext } from './Zoom';

type Behavior = NonNullable<KeyboardAvoidingViewProps['behavior']>;
type Props = Omit<KeyboardAvoidingViewProps, 'behavior'> & { androidBehavior?: Behavior };

export const getKeyboardAvoidingBehavior = (behavior?: Behavior | null): Behavior => behavior ?? 'height';

/** Where the keyboard begins in the window, once it has been up. */
function useKeyboardTop() {
  const [top, setTop] = useState(0);
  useEffect(() => {
    // An iPhone tells before the keyboard moves, Android afterwards.
    const heard = (['keyboardWillShow', 'keyboardDidShow'] as const).map((event) =>
      Keyboard.addListener(event, ({ endCoordinates }) => setTop(endCoordinates.screenY)),
    );
    return () => {
      for (const one of heard) one.remove();
    };
  }, []);
  return top;
}

/** The room that the phone's lower edge takes of a page: none while the page ends at the keyboard. */
export function useLowerEdge() {
  const { bottom } = useSafeAreaInsets();
  const [isUp, setUp] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const tell = (event: KeyboardEventName, up: boolean) => Keyboard.addListener(event, () => setUp(up));
    const heard = [
      tell('keyboardWillShow', true),
      tell('keyboardDidShow', true),
      tell('keyboardWillHide', false),
      tell('keyboardDidHide', false),
    ];
    return () => {
      for (const one of heard) one.remove();
    };
  }, []);
  return isUp ? 0 : bottom;
}

/** Moves what it holds out of the keyboard's way. */
export function SmartKeyboardAvoidingView({ androidBehavior, keyboardVerticalOffset = 0, ...rest }: Props) {
  const scale = useContext(ZoomContext);
  // With large font, what it holds is measured in larger points than the keyboard.
  const shift = useKeyboardTop() * (1 - 1 / scale);
  return (
    <KeyboardAvoidingView
      behavior={getKeyboardAvoidingBehavior(androidBehavior)}
      keyboardVerticalOffset={keyboardVerticalOffset + shift}
      {...rest}
    />
  );
}
