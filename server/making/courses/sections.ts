import { courseText } from './course-text';
import { shortOf } from './names';
import { endOf, type Section } from './section';

/** What is longer is learnt by the sections within. */
const LONG = 1200;

/** In which parts a document is learnt, one after the other, with what each says and how long that is to read. */
export function sectionsIn(text: string) {
  const { tree, lines } = courseText([text]);
  const part = ({ title, from }: Section, to: number, size: number) => ({
    title: shortOf(title),
    text: lines.slice(from, to).join('\n'),
    size,
  });
  const divide = (section: Section): ReturnType<typeof part>[] => {
    const { to, size, whole, below } = section;
    return below.length && whole > LONG
      ? [part(section, to, size), ...below.flatMap(divide)]
      : [part(section, endOf(section), whole)];
  };
  // A heading over everything is the title.
  const [only] = tree.length === 1 ? tree : [];
  return only?.below.length
    ? [{ ...part(only, only.to, only.size), title: '' }, ...only.below.flatMap(divide)]
    : tree.flatMap(divide);
}
