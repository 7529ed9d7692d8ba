const FULL_BODY = '<!--full_body-->';
const HEADING = '## 公告正文';
/** Stands in digests for a link that the page shows by itself. */
const MORE = '[查看公告与岗位详情]';

export type EntryBodyParts = {
  /** What it says in short, and in full. */
  digest: string;
  body: string;
  officialUrl: string;
  officialLabel: string;
};

/** A text that is a whole announcement, and not a card or a line. */
export const isAnnouncement = (text: string | null | undefined): text is string =>
  text?.startsWith(FULL_BODY) ?? false;

/** Everything that such a text holds, in the order in which it is shown. */
export function splitBody(text: string | null | undefined): EntryBodyParts {
  let rest = text ?? '';
  if (isAnnouncement(rest)) rest = rest.slice(FULL_BODY.length).trimStart();
  const [official, url = '', label = ''] =
    /<!--official_source:([^|]{1,2000})\|([^>]{1,500})-->/.exec(rest) ?? [];
  if (official) rest = rest.replace(official, () => '').trimStart();
  const at = rest.indexOf(HEADING);
  const digest = at < 0 ? rest : rest.slice(0, at);
  return {
    digest: digest
      .split(/\r?\n/)
      .filter((line) => !line.includes(MORE))
      .join('\n')
      .trim(),
    body: at < 0 ? '' : rest.slice(at + HEADING.length).trim(),
    officialUrl: url.trim(),
    officialLabel: label.trim(),
  };
}

/** The text that `splitBody` takes apart again. */
export function joinBody({ digest, body, officialUrl, officialLabel }: EntryBodyParts) {
  const address = officialUrl.replaceAll('|', '%7C').replaceAll('>', '%3E');
  const official =
    address && `<!--official_source:${address}|${officialLabel.replaceAll('>', '》') || '官方原文'}-->`;
  return [FULL_BODY, official, digest, HEADING, body].filter(Boolean).join('\n');
}
