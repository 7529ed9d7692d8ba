import type { Accounts } from './accounts';
import type { Files } from './files';
import type { Contents } from './library/contents';
import type { Folders } from './library/folders';
import type { Route } from './route';
import type { Store } from './store';

/** What every route file works with. */
export type Context = {
  route: Route;
  store: Store;
  files: Files;
  accounts: Accounts;
  folders: Folders;
  contents: Contents;
};
