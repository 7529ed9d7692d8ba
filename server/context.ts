import type { Accounts } from './accounts';
import type { Files } from './files';
import type { Route } from './route';
import type { Store } from './store';

/** What every route file works with. */
export type Context = { route: Route; store: Store; files: Files; accounts: Accounts };
