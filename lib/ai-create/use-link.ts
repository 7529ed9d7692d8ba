import { useState } from 'react';
import { wordsOf } from '@/lib/error-words';
import { useBusy } from '@/lib/use-busy';

type Answer = { success: boolean; error?: string | null };

/** What the server refused is a failure like any other, with its own words or `otherwise`. */
export function insist<Taken extends Answer>(answer: Taken, otherwise: string) {
  if (!answer.success) throw new Error(answer.error || otherwise);
  return answer;
}

type Rules<Preview> = {
  /** Says why a text can't be a link that is wanted here, or nothing. */
  unfit: (text: string) => string | false;
  /** Asks the server what the link leads to. */
  read: (text: string) => Promise<Preview>;
};

/** A link that the learner pastes, what it leads to, and what is done with that, one thing at a time. */
export function useLink<Preview>({ unfit, read }: Rules<Preview>) {
  const [typed, setTyped] = useState('');
  const [preview, setPreview] = useState<Preview | null>(null);
  const [error, setError] = useState('');
  const [doing, setDoing] = useState('');
  const text = typed.trim();

  /** Work on the link, told by its name while it lasts; its failure is told below the link. */
  const { busy, run } = useBusy(async (name: string, work: () => Promise<unknown>) => {
    setError('');
    setDoing(name);
    await work().catch((failure: unknown) => setError(wordsOf(failure, '网络错误，请稍后重试')));
    setDoing('');
  });
  function type(next: string) {
    setTyped(next);
    setPreview(null);
    setError('');
  }
  return {
    typed,
    type,
    text,
    preview,
    error,
    forgetError: () => setError(''),
    busy,
    doing,
    run,
    parse: () =>
      text &&
      run('parse', async () => {
        setPreview(null);
        const reason = unfit(text);
        if (reason) throw new Error(reason);
        setPreview(await read(text));
      }),
  };
}
