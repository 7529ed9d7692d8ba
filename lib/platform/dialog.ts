import { wordsOf } from '@/lib/error-words';
import { choose } from './choose';

/** Answers the value of the choice taken, or null when the learner turned away. */
export { choose };

/** Nothing waits until the learner has read it. */
export function alert(title: string, message?: string) {
  choose({ title, message, choices: [{ label: '知道了', value: null }] });
}

/** The same for what the learner reads before the screen goes on. */
export const tell = (title: string, message?: string, yes = '好的') =>
  choose({ title, message, choices: [{ label: yes, value: null }] });

type Answers = { yes?: string; no?: string; destructive?: boolean };

export const confirm = async (
  title: string,
  message?: string,
  { yes = '确定', no = '取消', destructive }: Answers = {},
) =>
  (await choose({
    title,
    message,
    choices: [
      { label: no, value: false, cancel: true },
      { label: yes, value: true, destructive },
    ],
  })) ?? false;

type Act = { label: string; value: () => unknown; destructive?: boolean };

/** Does what the learner picks, if anything. */
export async function menu(title: string, acts: Act[]) {
  const choices = [...acts, { label: '取消', value: null, cancel: true }];
  const act = await choose({ title, message: '选择一个操作', choices });
  act?.();
}

/** Tells why something didn't work: the error's own words, else `otherwise`. */
export const alertError = (title: string, error: unknown, otherwise = '请稍后重试') =>
  alert(title, wordsOf(error, otherwise));
