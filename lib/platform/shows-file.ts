/** Kinds of files that a web page can't draw: browsers and Android would only download them. */
const ONLY_DOWNLOADED = ['doc', 'xlsx', 'ppt', 'other'];

export const showsFile = (format: string) => !ONLY_DOWNLOADED.includes(format);
