import type { Href } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { HOME, leaveFor } from './navigation';
import { useEndedSignIn, usePerson } from './person';
import { confirm } from './platform/dialog';
import { openVisit } from './platform/visit';
import { isSent } from './sending';

type Kept<Thing> = { name: string; thing: Thing; owner: number | undefined };

const UNSAVED = 'unsaved';

/** While a page opens or closes, the browser may still or already be at another one. */
function keptAs<Thing>(name: string) {
  const { kept } = openVisit<Kept<Thing>>(UNSAVED);
  return kept?.name === name ? kept : null;
}

/**
 * What was changed on a page and isn't saved yet. Outlives a reload of the page, and a sign-in that ends meanwhile,
 * and is shown to nobody else. The `name` says what it is.
 */
export function useUnsaved<Thing>(name: string) {
  const person = usePerson();
  const ended = useEndedSignIn();
  const owner = (person ?? ended?.user)?.id;
  const [kept, setKept] = useState(() => keptAs<Thing>(name));
  const latest = useRef(kept?.thing);
  // What a guest began is theirs once they have signed in.
  const changed = kept && (kept.owner ?? owner) === owner ? kept.thing : null;
  /** Takes what is to be kept, or how it follows from what is kept by then. */
  function keep(change: Thing | null | ((now: Thing | undefined) => Thing | null)) {
    const thing = change instanceof Function ? change(latest.current) : change;
    const next = thing && { name, thing, owner };
    latest.current = thing ?? undefined;
    setKept(next);
    if (next || keptAs(name)) openVisit<Kept<Thing> | null>(UNSAVED).keep(next);
  }
  return {
    changed,
    keep,
    /** What has been saved, or is given up, is no longer kept here. Answers false if it was changed since, which is. */
    letGo(saved = latest.current) {
      if (saved === latest.current) keep(null);
      return !latest.current;
    },
  };
}

type Unsaved = { isChanged: boolean; letGo: () => void };

/** Asks before changes are left behind for the screen beneath. Answers what the page's ways back do, where that isn't the usual. */
export function useLeaving(question: string, { isChanged, letGo }: Unsaved, beneath: Href = HOME) {
  const [isLeaving, setLeaving] = useState(false);
  const leave = useEffectEvent(() => leaveFor(beneath));
  // By then nothing holds the page back any more.
  useEffect(() => {
    if (isLeaving) leave();
  }, [isLeaving]);
  async function ask() {
    if (isSent()) return;
    if (!(await confirm(question, '修改还没有保存，离开后会丢失。', LEAVE))) return;
    letGo();
    setLeaving(true);
  }
  return isChanged ? ask : undefined;
}

const LEAVE = { yes: '离开', no: '继续编辑', destructive: true };
