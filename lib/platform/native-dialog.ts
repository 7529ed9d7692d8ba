/*
 * Turns a question into an alert and its outcome into a promise: the value of the pressed choice,
 * or null when it was dismissed.
 */
import { Alert } from 'react-native';
import type { Question } from './questions';

/** The phone's own dialog. */
export const showNativeDialog = <Value>({ title, message, choices }: Question<Value>) =>
  new Promise<Value | null>((resolve) => {
    // A choice marked both `destructive` and `cancel` gets the destructive style.
    Alert.alert(
      title,
      message,
      choices.map(({ label, value, destructive, cancel }) => ({
        text: label,
        style: destructive ? 'destructive' : cancel ? 'cancel' : 'default',
        onPress: () => resolve(value),
      })),
      { cancelable: true, onDismiss: () => resolve(null) },
    );
  });
