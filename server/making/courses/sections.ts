import { courseText } from './course-text';
import { shortOf } from './names';
import type { Section } from './section';

/** What is longer is learnt by the sections within. */
const LONG = 1200;

/** In which parts a document is learnt, one after the other, and how long each is to read. */
export function sectionsIn(text: string) {
  const divide = (section: Section): Pick<Section, 'title' | 'whole'>[] => {
    const { title, size, whole, below } = section;
    return below.length && whole > LONG ? [{ title, whole: size }, ...below.flatMap(divide)] : [section];
  };
  const { tree } = courseText([text]);
  // A heading over everything is the title.
  const [only] = tree.length === 1 ? tree : [];
  const all = only?.below.length
    ? [{ title: '', whole: only.size }, ...only.below.flatMap(divide)]
    : tree.flatMap(divide);
  return all.flatMap(({ title, whole }) => (whole ? { title: shortOf(title), size: whole } : []));
}
