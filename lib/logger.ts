type Level = 'error' | 'warn' | 'info' | 'debug';

/** Lines for developers: nothing of them reaches the learner, and a released app writes only errors and warnings. */
function line(level: Level) {
  return (message: string, ...values: unknown[]) => {
    if (!__DEV__ && (level === 'debug' || level === 'info')) return;
    console[level](message, ...values);
  };
}

export const logger = {
  error: line('error'),
  warn: line('warn'),
  info: line('info'),
  debug: line('debug'),
};
