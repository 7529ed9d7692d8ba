import { channelsApi } from '@/lib/api/channels';
import { getCourses } from '@/lib/api/courses';
import { getMyQuestionBanks } from '@/lib/api/question-banks';
import { studyApi } from '@/lib/api/study';
import { changeLoaded, type Load, useLoad, useWholeList } from '@/lib/load';
import { type LibraryRow, rowsOf } from './rows';

type Library = Load<LibraryRow[]> & {
  /** Takes out at once what the server has removed. */
  drop: (row: LibraryRow) => void;
};

/**
 * The rows of a folder, or of the library's root. `withStudy` brings courses, banks and channels too: those come
 * when they come, and where they fail, the folders and contents still stand.
 */
export function useLibrary(folderId: number | null, withStudy: boolean): Library {
  const keys = {
    folder: ['folders', folderId],
    content: ['contents', folderId],
    course: ['my-courses'],
    bank: ['my-banks'],
    channel: ['my-channels'],
  };
  const folders = useLoad(keys.folder, () => studyApi.listFolders({ parent_id: folderId }));
  const contents = useWholeList(keys.content, (slice) =>
    studyApi.listContents({ folder_id: folderId, root_only: folderId ? null : true, ...slice }),
  );
  const courses = useLoad(keys.course, withStudy && (() => getCourses()));
  const banks = useWholeList(keys.bank, withStudy && getMyQuestionBanks);
  const channels = useLoad(keys.channel, withStudy && (() => channelsApi.list()));
  const study = withStudy ? [courses, banks, channels] : [];
  const reload = () => Promise.all([folders, contents, ...study].map((load) => load.reload()));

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
      await changeLoaded<{ id: number }[]>(keys[kind], (list) => list.filter((one) => one.id !== id));
      reload();
    },
  };
}
