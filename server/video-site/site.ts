import { readdirSync, readFileSync } from 'node:fs';

const home = new URL('videos/', import.meta.url);

/** A part says nothing where it has only pictures. */
type Part = { title: string; words: string };
export type Video = { bvid: string; title: string; author: string; parts: Part[] };

/** Each video that can be watched here is a text: its title, its author, and what is said in each part. */
const videos = readdirSync(home).map((file): Video => {
  const [head = '', ...parts] = readFileSync(new URL(file, home), 'utf8').split(/^## /m);
  const [, title = '', author = ''] = /^# (.*)\n+> (.*)/.exec(head) ?? [];
  return {
    bvid: file.replace('.md', ''),
    title,
    author,
    parts: parts.map((part) => {
      const [title = '', ...words] = part.split('\n');
      return { title, words: words.join('\n').trim() };
    }),
  };
});

export const videoOf = (bvid: string) => videos.find((video) => video.bvid === bvid);
