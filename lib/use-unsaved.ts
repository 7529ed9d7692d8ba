import { type Href, useNavigation } from 'expo-router';
import { NavigationRouteContext } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { HOME, leaveFor } from './navigation';
import { forgetWithPerson, useWriter } from './person';
import { confirm } from './platform/dialog';
import { openVisit } from './platform/visit';
import { useHeldBack } from './platform/way-back';
import { isSent } from './sending';

type Kept<Thing> = { thing: Thing; owner: number | undefined };

/**
 * By screen and name. A sign-in that ends takes what a screen shows away, with all that was typed there, until its
 * learner has signed in again.
 */
const left = new Map<string, Kept<unknown>>();
forgetWithPerson((staying) => {
  for (const [place, { owner }] of left) if (owner && owner !== staying) left.delete(place);
});

/**
 * What was changed on a page and isn't saved yet. Outlives a reload of the page, and a sign-in that ends meanwhile,
 * and is shown to nobody else. The `name` says what it is.
 */
export function useUnsaved<Thing>(name: string) {
  const owner = useWriter();
  const page = use(NavigationRouteContext);
  const place = `${page?.key} ${name}`;
  const visited = () => openVisit<Kept<Thing> | null>(`unsaved ${name}`, page);
  const [kept, setKept] = useState(() => {
    const found = (left.get(place) as Kept<Thing> | undefined) ?? visited().kept;
    if (found) left.set(place, found);
    return found;
  });
  const latest = useRef(kept);
  // What a guest began is theirs once they have signed in.
  const ownOf = (one: Kept<Thing> | null) => (one && (one.owner ?? owner) === owner ? one.thing : undefined);
  const changed = ownOf(kept) ?? null;
  /** Takes what is to be kept, or how it follows from what is kept by then. */
  function keep(change: Thing | null | ((now: Thing | undefined) => Thing | null)) {
    const thing = change instanceof Function ? change(ownOf(latest.current)) : change;
    const next = thing && { thing, owner };
    latest.current = next;
    setKept(next);
    if (next) left.set(place, next);
    else left.delete(place);
    // While a page closes, the browser may already be at another one, which has kept nothing.
    if (next || visited().kept) visited().keep(next);
  }
  return {
    changed,
    isChanged: changed !== null,
    /** The same by the time it is asked for, as after a search. */
    latest: () => ownOf(latest.current),
    keep,
    /** What has been saved, or is given up, is no longer kept here. Answers false if it was changed since, which is. */
    letGo(saved = ownOf(latest.current)) {
      if (saved === ownOf(latest.current)) keep(null);
      return !latest.current;
    },
  };
}

/**
 * The fields of a form, as far as they were changed over what it begins with now: what was kept by an earlier version
 * of the app has all that came since.
 */
export function useForm<Fields extends object>(name: string, first: Fields) {
  const { changed, latest, keep, isChanged, letGo } = useUnsaved<Partial<Fields>>(name);
  return {
    form: { ...first, ...changed },
    changed: changed ?? {},
    latest: () => ({ ...first, ...latest() }),
    put: (fields: Partial<Fields>) => keep((now) => ({ ...now, ...fields })),
    isChanged,
    letGo,
  };
}

/** Of a form's fields, as they are sent, those that were changed: the rest may have been changed elsewhere since. */
export const onlyOf = <Sent extends object>(changed: object, sent: Sent) =>
  Object.fromEntries(Object.entries(sent).filter(([name]) => name in changed)) as Partial<Sent>;

type Unsaved = { isChanged: boolean; letGo: () => void };

/** Asks before changes are left behind for the screen beneath. Answers what the page's ways back do, where that isn't the usual. */
export function useLeaving(question: string, { isChanged, letGo }: Unsaved, beneath: Href = HOME) {
  const navigation = useNavigation();
  const [isLeaving, setLeaving] = useState(false);
  const isAsking = useRef(false);
  const leave = useEffectEvent(() => leaveFor(beneath));
  // By then nothing holds the page back any more.
  useEffect(() => {
    if (isLeaving) leave();
  }, [isLeaving]);
  async function ask() {
    // A browser's way back can be taken again beneath the question.
    if (isSent() || isAsking.current) return;
    isAsking.current = true;
    const leaves = await confirm(question, '修改还没有保存，离开后会丢失。', LEAVE);
    isAsking.current = false;
    if (!leaves) return;
    letGo();
    setLeaving(true);
  }
  useHeldBack(isChanged, ask, () => navigation.isFocused());
  return isChanged ? ask : undefined;
}

const LEAVE = { yes: '离开', no: '继续编辑', destructive: true };
