/** A piece of news: where it comes from, what it says in a line, and where to read on. */
export type DigestCard = {
  kind: 'digest_card';
  title: string;
  source_label: string;
  one_liner: string;
  link: string | null;
};

const textIn = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** Whether a text is for programs to read, whole or cut off. */
export const isData = (text: string | null | undefined) => /^\s*(\{\s*"|\[\s*[{["])/.test(text ?? '');

/** The card that a text holds as JSON, or null for any other text. */
export function parseDigestCard(text: string | null | undefined): DigestCard | null {
  if (!text?.trim().startsWith('{')) return null;
  try {
    const { kind, title, source_label, one_liner, link } = JSON.parse(text);
    if (kind !== 'digest_card') return null;
    return {
      kind,
      title: textIn(title) || '条目',
      source_label: textIn(source_label) || '来源',
      one_liner: textIn(one_liner),
      link: textIn(link) || null,
    };
  } catch {
    return null;
  }
}
