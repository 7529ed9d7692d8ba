/** Its web view draws office files as well. */
export const showsFile = (format: string) => format !== 'other';
