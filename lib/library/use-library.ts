import { channelsApi } from '@/lib/api/channels';
import { getCourses } from '@/lib/api/courses';
import { studyApi } from '@/lib/api/study';
import { type ChangeableLoad, type Load, toTheEnd, useLoad } from '@/lib/load';
import { allMyBanks } from '@/lib/question-bank/my-banks';
import { useStayed } from '@/lib/use-stayed';
import { isOnTab, type KindTab, type LibraryRow, rowsOf } from './rows';

type Library = Load<LibraryRow[]> & {
  /** What belongs on the tab and couldn't be loaded, while the rest of it shows. */
  missing: string[];
  /** Takes out at once what the server has removed. */
  drop: (row: LibraryRow) => void;
};

const dropFrom =
  <Row extends { id: number }>({ change }: ChangeableLoad<Row[]>) =>
  (id: number) =>
    change((rows) => rows.filter((row) => row.id !== id));
export const allContents = toTheEnd(studyApi.listContents);

/** Courses, banks and channels hold the other rows up for a moment at most, but for tabs of their own. */
const LATER = { course: '课程', bank: '题库', channel: '频道' };
const isLater = (kind: string): kind is keyof typeof LATER => kind in LATER;
/** On most lines all of them are there by then, and nothing pushes the first rows down. */
const MOMENT = 1000;

/** The rows of a folder, or of the library's root, where a tab holds some kinds of them or all. */
export function useLibrary(folderId: number | null, tab: KindTab | null): Library {
  const study = tab !== null && {};
  const loads = {
    folder: useLoad(studyApi.listFolders, { parent_id: folderId }),
    content: useLoad(allContents, { folder_id: folderId, root_only: !folderId || null }),
    course: useLoad(getCourses.orThrow, study),
    bank: useLoad(allMyBanks, study),
    channel: useLoad(channelsApi.list, study),
  };
  const kinds = (Object.keys(loads) as (keyof typeof loads)[]).filter((kind) => study || !isLater(kind));
  const reload = () => Promise.all(kinds.map((kind) => loads[kind].reload()));

  const drops = {
    folder: dropFrom(loads.folder),
    content: dropFrom(loads.content),
    course: dropFrom(loads.course),
    bank: dropFrom(loads.bank),
    channel: dropFrom(loads.channel),
  };

  const here = kinds.filter((kind) => isOnTab(kind, tab ?? 'all'));
  const needed = here.filter((kind) => tab === kind || !isLater(kind)).map((kind) => loads[kind]);
  const hasWaited = useStayed(MOMENT);
  // A generated quiz is a content with a bank: it stands among the banks on their own tab, elsewhere among the contents,
  // unless these lie in a folder.
  const quizzes = new Set(loads.bank.data?.map(({ content_id }) => content_id));
  const listed = new Set(loads.content.data?.map(({ id }) => id));
  const banks = loads.bank.data?.filter(
    ({ content_id }) => tab === 'bank' || !content_id || !listed.has(content_id),
  );
  const contents = loads.content.data?.filter(({ id }) => tab !== 'bank' || !quizzes.has(id));
  const isThere =
    needed.every(({ data }) => data) &&
    (hasWaited || here.every((kind) => loads[kind].data || loads[kind].error));
  return {
    data: isThere
      ? [
          ...rowsOf('folder', loads.folder.data ?? []),
          ...rowsOf('content', contents ?? []),
          ...rowsOf('course', loads.course.data ?? []),
          ...rowsOf('bank', banks ?? []),
          ...rowsOf('channel', loads.channel.data ?? []),
        ]
      : undefined,
    error: needed.find(({ data, error }) => !data && error)?.error ?? null,
    missing: here
      .filter(isLater)
      .filter((kind) => !loads[kind].data && loads[kind].error)
      .map((kind) => LATER[kind]),
    reload,
    async drop({ kind, id }) {
      await drops[kind](id);
      reload();
    },
  };
}
