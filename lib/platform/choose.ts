import { Alert } from 'react-native';
import type { Question } from './dialog';
import { ask } from './questions';

/** The phone's own dialog, which on Android holds three buttons; more choices open a sheet. */
export function choose<Value>(question: Question<Value>): Promise<Value | null> {
  const { title, message, choices } = question;
  if (choices.length > 3) return ask(question);
  return new Promise((resolve) => {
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
}
