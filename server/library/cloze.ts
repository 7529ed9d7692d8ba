import { without } from '../shown';
import type { Store } from '../store';
import type { Contents } from './contents';
import type { ClozeDraft } from './drafts';
import type { Content } from './records';

export type Cloze = ReturnType<typeof openCloze>;

/** Sentences with gaps, which belong to contents of the format "cloze". */
export function openCloze({ clozeItems, together }: Store, contents: Contents) {
  const fill = ({ id: content_id }: Content, items: ClozeDraft[]) =>
    together(() => {
      for (const item of items) clozeItems.add({ ...item, content_id });
    });
  const of = ({ id: content_id }: Content) =>
    clozeItems.where({ content_id }).map((item) => without(item, 'content_id'));

  contents.owns({
    copy: (from, to) =>
      fill(
        to,
        of(from).map((item) => without(item, 'id')),
      ),
    remove: (content_id) => clozeItems.removeWhere({ content_id }),
  });

  return { fill, of };
}
