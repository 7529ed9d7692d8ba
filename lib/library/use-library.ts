import { channelsApi } from '@/lib/api/channels';
import { getCourses } from '@/lib/api/courses';
import { getMyQuestionBanks } from '@/lib/api/question-banks';
import { studyApi } from '@/lib/api/study';
import { type ChangeableLoad, type Load, toTheEnd, useLoad } from '@/lib/load';
import { type LibraryRow, rowsOf } from './rows';

type Library = Load<LibraryRow[]> & {
  /** Takes out at once what the server has removed. */
  drop: (row: LibraryRow) => void;
};

const dropFrom =
  <Row extends { id: number }>({ change }: ChangeableLoad<Row[]>) =>
  (id: number) =>
    change((rows) => rows.filter((row) => row.id !== id));
const allContents = toTheEnd(studyApi.listContents);
const allBanks = toTheEnd(getMyQuestionBanks.orThrow);

/**
 * The rows of a folder, or of the library's root. `withStudy` brings courses, banks and channels too: those come
 * when they come, and where they fail, the folders and contents still stand.
 */
export function useLibrary(folderId: number | null, withStudy: boolean): Library {
  const study = withStudy && {};
  const folders = useLoad(studyApi.listFolders, { parent_id: folderId });
  const contents = useLoad(allContents, { folder_id: folderId, root_only: !folderId || null });
  const courses = useLoad(getCourses.orThrow, study);
  const banks = useLoad(allBanks, study);
  const channels = useLoad(channelsApi.list, study);
  const loads = [folders, contents, ...(withStudy ? [courses, banks, channels] : [])];
  const reload = () => Promise.all(loads.map((load) => load.reload()));

  const drops = {
    folder: dropFrom(folders),
    content: dropFrom(contents),
    course: dropFrom(courses),
    bank: dropFrom(banks),
    channel: dropFrom(channels),
  };

  return {
    data: folders.data &&
      contents.data && [
        ...rowsOf('folder', folders.data),
        ...rowsOf('content', contents.data),
        ...rowsOf('course', courses.data ?? []),
        ...rowsOf('bank', banks.data ?? []),
        ...rowsOf('channel', channels.data ?? []),
      ],
    error: folders.error ?? contents.error,
    reload,
    async drop({ kind, id }) {
      await drops[kind](id);
      reload();
    },
  };
}
