import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { logger } from '@/lib/logger';
import { usePerson } from '@/lib/person';
import { store } from '@/lib/platform/store';
import { firstCharacters } from '@/lib/text';

type Written = { content: string; contact: string };
type Kept<Fields> = Fields & {
  /** Null for what a guest began, which becomes theirs who signs in. */
  owner: number | null;
  /** What the learner brought along, in place of which this now stands. */
  brought: string;
};

export const MOST_DESCRIBED = 500;
const LEAST_DESCRIBED = 5;
export const isEnough = ({ content }: Written) => [...content.trim()].length >= LEAST_DESCRIBED;

const MOST_KEPT = 10;
const keyOf = (scope: string) => `feedback_draft_${scope}`;

async function read<Fields>(scope: string): Promise<Kept<Fields>[]> {
  try {
    const kept = JSON.parse((await store.getItem(keyOf(scope))) ?? '[]');
    return Array.isArray(kept) ? kept : [];
  } catch {
    return [];
  }
}

let last: Promise<unknown> = Promise.resolve();
/** Each draft has a place of its own, by whose it is and by what it began with. */
function keep<Fields extends Written>(scope: string, draft: Kept<Fields>) {
  last = last.then(async () => {
    const others = (await read<Fields>(scope)).filter(
      ({ owner, brought }) => (owner ?? draft.owner) !== draft.owner || brought !== draft.brought,
    );
    const isEmpty = !draft.content.trim() && !draft.contact.trim();
    const drafts = (isEmpty ? others : [draft, ...others]).slice(0, MOST_KEPT);
    if (drafts.length) await store.setItem(keyOf(scope), JSON.stringify(drafts));
    else await store.removeItem(keyOf(scope));
  });
  last = last.catch((error: unknown) => logger.warn('[feedback] 草稿保存失败', error));
}

/**
 * What is being written to the makers. It stays on the device until it has been sent, and nobody else is shown it.
 * `fixed` are the fields that begin anew each time.
 */
export function useDraft<Fields extends Written>(scope: string, first: Fields, fixed?: Partial<Fields>) {
  const owner = usePerson()?.id ?? null;
  const [brought] = useState(() => firstCharacters(first.content, MOST_DESCRIBED));
  const [fields, setFields] = useState({ ...first, content: brought });
  const latest = useRef(fields);
  const isTouched = useRef(false);
  function show(next: Fields) {
    latest.current = next;
    setFields(next);
  }
  const restore = useEffectEvent((drafts: Kept<Fields>[], owner: number | null) => {
    const kept = drafts.find(
      (one) => (one.owner ?? owner) === owner && (!brought || one.brought === brought),
    );
    // What was typed meanwhile is newer.
    if (!kept || isTouched.current) return;
    const { owner: _, brought: __, ...found } = kept;
    show({ ...latest.current, ...(found as unknown as Fields), ...fixed });
  });
  useEffect(() => {
    read<Fields>(scope).then((drafts) => restore(drafts, owner));
  }, [scope, owner]);
  return {
    fields,
    put(changed: Partial<Fields>) {
      isTouched.current = true;
      show({ ...latest.current, ...changed });
      keep(scope, { ...latest.current, owner, brought });
    },
  };
}
export type Draft<Fields extends Written> = ReturnType<typeof useDraft<Fields>>;
