import { storage } from './platform/storage';

type Once = {
  /** Where the device notes that it was shown. */
  key: string;
  /** How long after its screen it comes, in milliseconds. */
  after: number;
  /** It was asked for, whether it has been shown before or not. */
  isAsked?: boolean;
  appear: () => void;
};

/** Has something appear that newcomers are shown once ever. Answers how to call it off. */
export function showOnce({ key, after, isAsked, appear }: Once) {
  let hasLeft = false;
  let timer: ReturnType<typeof setTimeout>;
  async function decide() {
    if (!isAsked && (await storage.getItem(key))) return;
    if (!hasLeft) timer = setTimeout(show, after);
  }
  function show() {
    storage.setItem(key, '1').catch(() => {});
    appear();
  }
  decide().catch(() => {});
  return () => {
    hasLeft = true;
    clearTimeout(timer);
  };
}
