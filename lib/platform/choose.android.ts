import { showNativeDialog } from './native-dialog';
import { ask, type Question } from './questions';

/** Android's dialog holds three buttons; more choices open a sheet. */
export const choose = <Value>(question: Question<Value>) =>
  question.choices.length > 3 ? ask(question) : showNativeDialog(question);
