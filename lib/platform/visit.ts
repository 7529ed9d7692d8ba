import { Directory, File, Paths } from 'expo-file-system';
import { store } from 'expo-router/build/global-state/router-store';
import { logger } from '@/lib/logger';
import { forgetWithPerson } from '@/lib/person';

type Page = { key: string; name: string; params?: object };
/** What a page has begun. It is of the page with this `key`, or of none yet after the app has begun anew. */
type Begun = { address: string; what: string; value: unknown; file?: File; key?: string };
type Places = { routes: { key: string; state?: unknown }[] } | undefined;

const folder = () => new Directory(Paths.document, 'begun');
let begun: Begun[] | undefined;
let followed: typeof store.navigationRef | undefined;
let count = 0;

/** A thing that was renamed meanwhile has the same page, and an assistant's conversation is named anew at each visit. */
const addressOf = ({ name, params }: Page) =>
  JSON.stringify([name, { ...params, title: undefined, sessionId: undefined }]);

function readBegun(): Begun[] {
  try {
    folder().create({ idempotent: true });
    return folder()
      .list()
      .flatMap((file) => (file instanceof File ? read(file) : []));
  } catch (error) {
    logger.error('[visit] 本地记录读取失败', error);
    return [];
  }
}

function read(file: File): Begun[] {
  try {
    return [{ ...JSON.parse(file.textSync()), file }];
  } catch {
    // The phone ended the app while it was written.
    file.delete();
    return [];
  }
}

function forget(isGone: (one: Begun) => unknown) {
  for (const { file } of begun?.filter(isGone) ?? []) if (file?.exists) file.delete();
  begun = begun?.filter((one) => !isGone(one));
}

const keysIn = (places: Places): string[] =>
  places?.routes.flatMap(({ key, state }) => [key, ...keysIn(state as Places)]) ?? [];

/** Whatever a page has begun goes with it, once the learner has left it. */
function follow() {
  const { navigationRef } = store;
  if (followed === navigationRef) return;
  followed = navigationRef;
  // Android may make the app's window anew, with other pages.
  forget(({ file }) => !file);
  for (const one of begun ?? []) one.key = undefined;
  navigationRef.addListener('state', () => {
    const open = keysIn(navigationRef.getRootState());
    if (followed === navigationRef) forget(({ key }) => key && !open.includes(key));
  });
}

// Who signs out leaves nothing on the phone.
forgetWithPerson((staying) => {
  if (staying) return;
  begun ??= readBegun();
  forget(() => true);
});

/**
 * Keeps what a page has begun, and beside it things of another name, until the learner leaves the page. A phone ends
 * apps that nobody looks at: what has a name is there again when the page is opened next.
 */
export function openVisit<Kept>(
  what = '',
  page: Page | undefined = store.navigationRef.getCurrentRoute(),
): { kept: Kept | null; keep: (value: Kept) => void } {
  begun ??= readBegun();
  follow();
  if (!page) return { kept: null, keep() {} };
  const address = addressOf(page);
  const mine = () => begun?.find((one) => one.what === what && one.key === page.key);
  const left = mine() ?? begun.find((one) => one.what === what && !one.key && one.address === address);
  if (left) left.key = page.key;
  return {
    kept: (left?.value ?? null) as Kept | null,
    keep(value: Kept) {
      if (value === null) return forget((one) => one === mine());
      const file = what ? (mine()?.file ?? new File(folder(), `${Date.now()}-${++count}.json`)) : undefined;
      try {
        file?.write(JSON.stringify({ address, what, value }));
      } catch (error) {
        logger.error('[visit] 本地记录失败', error);
      }
      const others = begun?.filter((one) => one !== mine()) ?? [];
      begun = [...others, { address, what, value, file, key: page.key }];
    },
  };
}
