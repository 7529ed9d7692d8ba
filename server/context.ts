import type { Accounts } from './accounts';
import type { Attachments } from './attachments';
import type { Banks } from './banks/banks';
import type { Drives } from './cloud-drive/drives';
import type { Courses } from './courses/courses';
import type { Files } from './files';
import type { Tasks } from './generation/tasks';
import type { Cloze } from './library/cloze';
import type { Contents } from './library/contents';
import type { Flashcards } from './library/flashcards';
import type { Folders } from './library/folders';
import type { Reader } from './reading/reader';
import type { Route } from './route';
import type { Shares } from './sharing/shares';
import type { Store } from './store';

/** What every route file works with. */
export type Context = {
  route: Route;
  store: Store;
  files: Files;
  reader: Reader;
  attachments: Attachments;
  accounts: Accounts;
  folders: Folders;
  contents: Contents;
  flashcards: Flashcards;
  cloze: Cloze;
  banks: Banks;
  courses: Courses;
  shares: Shares;
  drives: Drives;
  tasks: Tasks;
};
