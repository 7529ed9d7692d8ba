import { useEffect, useRef, useState } from 'react';
import { goBack } from './navigation';
import { useEndedSignIn, usePerson } from './person';
import { confirm } from './platform/dialog';
import { openVisit } from './platform/visit';

type Kept<Thing> = { thing: Thing; owner: number | undefined };

/**
 * What was changed on a page and isn't saved yet. Outlives a reload of the page, and a sign-in that ends meanwhile,
 * and is shown to nobody else.
 */
export function useUnsaved<Thing>() {
  const person = usePerson();
  const ended = useEndedSignIn();
  const owner = (person ?? ended?.user)?.id;
  const [kept, setKept] = useState(() => openVisit<Kept<Thing>>().kept);
  const latest = useRef(kept?.thing);
  const changed = kept?.owner === owner ? (kept?.thing ?? null) : null;
  function keep(thing: Thing | null) {
    const next = thing && { thing, owner };
    latest.current = thing ?? undefined;
    setKept(next);
    openVisit<Kept<Thing> | null>().keep(next);
  }
  return {
    changed,
    keep,
    /** What has been saved, or is given up, is no longer kept here; what was changed since is. */
    letGo(saved = latest.current) {
      if (saved === latest.current) keep(null);
    },
  };
}

type Unsaved = { isChanged: boolean; letGo: () => void };

/** Asks before changes are left behind. Answers what the page's ways back do, where that isn't the usual. */
export function useLeaving(question: string, { isChanged, letGo }: Unsaved) {
  const [isLeaving, setLeaving] = useState(false);
  // By then nothing holds the page back any more.
  useEffect(() => {
    if (isLeaving) goBack();
  }, [isLeaving]);
  async function leave() {
    if (!(await confirm(question, '修改还没有保存，离开后会丢失。', LEAVE))) return;
    letGo();
    setLeaving(true);
  }
  return isChanged ? leave : undefined;
}

const LEAVE = { yes: '离开', no: '继续编辑', destructive: true };
