import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { logger } from '@/lib/logger';
import { useForgetting, useWriter } from '@/lib/person';
import { storage } from '@/lib/platform/storage';
import { firstCharacters } from '@/lib/text';
import { useUnsaved } from '@/lib/use-unsaved';

type Written = { content: string; contact: string };
type Kept<Fields> = Fields & {
  /** Null for what a guest began, which becomes theirs who signs in. */
  owner: number | null;
  /** What the learner brought along, in place of which this now stands. */
  brought: string;
};

export const MOST_DESCRIBED = 500;
const LEAST_DESCRIBED = 5;

/** What is taken over stands below what was written already. */
export const below = (written: string, said: string) =>
  firstCharacters([written.trim(), said].filter(Boolean).join('\n\n'), MOST_DESCRIBED);

export const isEnough = ({ content }: Written) => [...content.trim()].length >= LEAST_DESCRIBED;

const MOST_KEPT = 10;
const keyOf = (scope: string) => `feedback_draft_${scope}`;

async function read<Fields>(scope: string): Promise<Kept<Fields>[]> {
  try {
    const kept = JSON.parse((await storage.getItem(keyOf(scope))) ?? '[]');
    return Array.isArray(kept) ? kept : [];
  } catch {
    return [];
  }
}

let last: Promise<unknown> = Promise.resolve();
/** One change after the other; the newest drafts stand first. */
function change<Fields>(scope: string, by: (drafts: Kept<Fields>[]) => Kept<Fields>[]) {
  last = last
    .then(async () => {
      const drafts = by(await read<Fields>(scope)).slice(0, MOST_KEPT);
      if (drafts.length) await storage.setItem(keyOf(scope), JSON.stringify(drafts));
      else await storage.removeItem(keyOf(scope));
    })
    .catch((error: unknown) => logger.warn('[feedback] 草稿保存失败', error));
  return last;
}

/** What a guest began belongs to whoever signs in next. */
export async function claimDrafts(owner: number | null) {
  const keys = owner ? await storage.getAllKeys().catch(() => []) : [];
  for (const key of keys.filter((one) => one.startsWith(keyOf(''))))
    change(key.slice(keyOf('').length), (drafts) =>
      drafts.map((one) => ({ ...one, owner: one.owner ?? owner })),
    );
  return last;
}

/** Forms that lie over each other show one draft, where it began with the same. */
const forms = new Set<{ name: string; show: (fields: Written) => void }>();

/**
 * What is being written to the makers. It stays on the device until it has been sent, and nobody else is shown it.
 * Each draft is kept by whose it is and by what it began with. `fixed` are the fields that begin anew each time.
 */
export function useDraft<Fields extends Written>(scope: string, first: Fields, fixed?: Partial<Fields>) {
  const owner = useWriter() ?? null;
  const [brought] = useState(() => firstCharacters(first.content, MOST_DESCRIBED));
  const name = `${scope} ${brought}`;
  // Another page may keep another text in the same place: a reload brings this page's own.
  const unsaved = useUnsaved<Fields>(`feedback ${name}`);
  const [fields, setFields] = useState({ ...first, content: brought, ...unsaved.changed });
  const latest = useRef(fields);
  const isTouched = useRef(Boolean(unsaved.changed));
  const isThis = (one: Kept<Fields>) => one.owner === owner && one.brought === brought;
  function show(next: Fields) {
    latest.current = next;
    setFields(next);
  }
  function showAll(next: Fields) {
    for (const form of forms) if (form.name === name) form.show(next);
  }
  const takeOver = useEffectEvent((next: Written) => {
    isTouched.current = true;
    show(next as Fields);
  });
  useEffect(() => {
    const form = { name, show: (next: Written) => takeOver(next) };
    forms.add(form);
    return () => {
      forms.delete(form);
    };
  }, [name]);

  const restore = useEffectEvent((drafts: Kept<Fields>[]) => {
    const kept = drafts.find(isThis);
    // What was typed meanwhile is newer.
    if (!kept || isTouched.current) return;
    const { owner: _, brought: __, ...found } = kept;
    const content = found.content || brought;
    show({ ...latest.current, ...(found as unknown as Fields), content, ...fixed });
  });
  useForgetting(() => {
    isTouched.current = false;
    show({ ...first, content: brought });
  });
  useEffect(() => {
    claimDrafts(owner)
      .then(() => read<Fields>(scope))
      .then(restore);
  }, [scope, owner]);

  return {
    fields,
    put(changed: Partial<Fields>) {
      const next = { ...latest.current, ...changed };
      unsaved.keep(next);
      showAll(next);
      const isEmpty = !next.content.trim() && !next.contact.trim();
      change<Fields>(scope, (drafts) => {
        const others = drafts.filter((one) => !isThis(one));
        return isEmpty ? others : [{ ...next, owner, brought }, ...others];
      });
    },
    /** This text has arrived. What was put in its place meanwhile stays; else the form shows `blank`. */
    letGo(content: string, blank: Partial<Fields>) {
      if (latest.current.content === content) {
        unsaved.letGo();
        showAll({ ...latest.current, ...blank });
      }
      change<Fields>(scope, (drafts) => drafts.filter((one) => !isThis(one) || one.content !== content));
    },
  };
}
export type Draft<Fields extends Written> = ReturnType<typeof useDraft<Fields>>;
