import { KeyboardAvoidingView, type KeyboardAvoidingViewProps } from 'react-native';

type Behavior = NonNullable<KeyboardAvoidingViewProps['behavior']>;
type Props = Omit<KeyboardAvoidingViewProps, 'behavior'> & { androidBehavior?: Behavior };

export const getKeyboardAvoidingBehavior = (behavior?: Behavior | null): Behavior => behavior ?? 'height';

/** Moves what it holds out of the keyboard's way. */
export const SmartKeyboardAvoidingView = ({ androidBehavior, ...rest }: Props) => (
  <KeyboardAvoidingView behavior={getKeyboardAvoidingBehavior(androidBehavior)} {...rest} />
);
