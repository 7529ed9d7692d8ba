import type Database from 'libsql';

/** Changes that are kept all together or not at all. */
export function transactionsOn(database: Database.Database) {
  let inside = false;
  let waiting: (() => void)[] = [];

  function begin() {
    // The lock comes first: a statement that found the database locked would stay open, and nothing could end.
    database.exec('BEGIN IMMEDIATE');
    inside = true;
  }
  function takeBack() {
    inside = false;
    waiting = [];
    if (database.inTransaction) database.exec('ROLLBACK');
  }
  function end() {
    inside = false;
    const due = waiting;
    waiting = [];
    for (const work of due) work();
  }

  return {
    /** The database's own transactions don't nest; these do. */
    together<Result>(work: () => Result): Result {
      if (inside) return work();
      begin();
      let result: Result;
      try {
        result = work();
        database.exec('COMMIT');
      } catch (error) {
        takeBack();
        throw error;
      }
      end();
      return result;
    },
    /** For what takes a while, and only as long as the server answers nobody. */
    async togetherAlone(work: () => Promise<unknown>) {
      begin();
      try {
        await work();
        database.exec('COMMIT');
      } catch (error) {
        takeBack();
        throw error;
      }
      end();
    },
    /** For what can't be taken back: it waits until all that belongs together is kept. */
    afterwards(work: () => void) {
      if (inside) waiting.push(work);
      else work();
    },
  };
}
