import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/lib/logger';
import { usePerson } from '@/lib/person';
import { store } from '@/lib/platform/store';
import { firstCharacters } from '@/lib/text';

type Written = { content: string; contact: string };

export const MOST_DESCRIBED = 500;
const LEAST_DESCRIBED = 5;
export const isEnough = ({ content }: Written) => [...content.trim()].length >= LEAST_DESCRIBED;

const keyOf = (scope: string) => `feedback_draft_${scope}`;

async function read<Fields>(scope: string, owner: number | null): Promise<Fields | null> {
  try {
    const kept = JSON.parse((await store.getItem(keyOf(scope))) ?? 'null');
    return kept?.owner === owner && typeof kept.content === 'string' ? kept : null;
  } catch {
    return null;
  }
}

const keep = (scope: string, draft: Written & { owner: number | null }) =>
  (draft.content.trim() || draft.contact.trim()
    ? store.setItem(keyOf(scope), JSON.stringify(draft))
    : store.removeItem(keyOf(scope))
  ).catch((error: unknown) => logger.warn('[feedback] 草稿保存失败', error));

/**
 * What is being written to the makers. It stays on the device until it has been sent, and nobody else is shown it.
 * `fixed` are the fields that begin anew each time.
 */
export function useDraft<Fields extends Written>(scope: string, first: Fields, fixed?: Partial<Fields>) {
  const owner = usePerson()?.id ?? null;
  const [fields, setFields] = useState(() => ({
    ...first,
    content: firstCharacters(first.content, MOST_DESCRIBED),
  }));
  const restore = useEffectEvent((kept: Fields | null) => {
    // What was brought along, or typed meanwhile, is newer.
    if (kept && !fields.content) setFields({ ...fields, ...kept, ...fixed });
  });
  useEffect(() => {
    read<Fields>(scope, owner).then(restore);
  }, [scope, owner]);
  return {
    fields,
    put(changed: Partial<Fields>) {
      const next = { ...fields, ...changed };
      setFields(next);
      keep(scope, { ...next, owner });
    },
  };
}
export type Draft<Fields extends Written> = ReturnType<typeof useDraft<Fields>>;
