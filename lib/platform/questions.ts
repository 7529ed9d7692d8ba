import { createStore } from '@/lib/store';

type Choice<Value> = { label: string; value: Value; destructive?: boolean; cancel?: boolean };
export type Question<Value> = { title: string; message?: string; choices: Choice<Value>[] };

export type Waiting = Question<unknown> & { number: number; answer: (value: unknown) => void };

/** Questions that the app draws itself; the dialog host shows the first. */
export const questions = createStore<Waiting[]>([]);

let asked = 0;

/** Under one another, the way out stands below whatever the question offers, as in a phone's own dialog. */
const inOrder = <Value>(choices: Choice<Value>[]) =>
  choices.length > 2
    ? choices.toSorted((a, b) => Number(a.cancel ?? false) - Number(b.cancel ?? false))
    : choices;

export function ask<Value>(question: Question<Value>): Promise<Value | null> {
  return new Promise((resolve) => {
    const one: Waiting = {
      ...question,
      choices: inOrder(question.choices),
      number: ++asked,
      answer(value) {
        questions.set(questions.get().filter((other) => other !== one));
        resolve(value as Value | null);
      },
    };
    questions.set([...questions.get(), one]);
  });
}
