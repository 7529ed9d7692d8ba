/** A stretch of a document under its heading. Level 1 is a chapter, 2 and more lie within one. */
export type Section = { title: string; level: number; page: number; text: string };

type Rule = [RegExp, (match: RegExpExecArray) => number];

/** How lines announce a section: by a Markdown mark, or by their number. */
const HEADINGS: Rule[] = [
  [/^(#{1,6})\s+(?=\S)/, ([, marks = '']) => marks.length],
  [/^第[一二三四五六七八九十百\d]+[章编篇部讲单][^。；，]{0,40}$/, () => 1],
  [/^第[一二三四五六七八九十百\d]+节[^。；，]{0,40}$/, () => 2],
  [/^[一二三四五六七八九十]+、[^。；]{2,30}$/, () => 2],
  [
    /^\d+(\.\d+)+\s*[^\d\s.。；][^。；]{1,40}$/,
    ([number = '']) => (/^[\d.]+/.exec(number)?.[0] ?? '').split('.').length,
  ],
];
const LONGEST_TITLE = 60;
/** About as much as one reads at a stretch, and what is too little for a page to stand alone. */
const STRETCH = 900;
const SCRAP = 30;

function headingOf(line: string) {
  if (line.length > LONGEST_TITLE) return;
  for (const [form, levelOf] of HEADINGS) {
    const match = form.exec(line);
    if (match) return { level: levelOf(match), title: line.replace(/^#+\s+/, '') };
  }
}

/** The sections of a document; `firstPage` is the number of the first page given. */
export function sectionsOf(pages: string[], firstPage = 1): Section[] {
  const sections: Section[] = [];
  for (const [place, text] of pages.entries()) {
    const page = firstPage + place;
    for (const line of text.split('\n').map((one) => one.trim())) {
      const heading = headingOf(line);
      if (heading) sections.push({ ...heading, page, text: '' });
      else if (line) {
        if (!sections.length) sections.push({ title: '', level: 1, page, text: '' });
        const last = sections[sections.length - 1] as Section;
        last.text += `${last.text && '\n'}${line}`;
      }
    }
  }
  const headed = sections.filter(({ title }) => title);
  return headed.length >= 2
    ? sections.filter(({ title, text }) => title || text)
    : stretchesOf(pages, firstPage);
}

/** A document that names no sections is cut where its pages or paragraphs end, and each part is called by its opening words. */
function stretchesOf(pages: string[], firstPage: number): Section[] {
  const parts: Section[] = [];
  for (const [place, text] of pages.entries()) {
    const page = firstPage + place;
    for (const line of text.split('\n').map((one) => one.trim().replace(/^#+\s+/, ''))) {
      if (!line) continue;
      const last = parts.at(-1);
      const goesOn =
        last && last.text.length + line.length < STRETCH && (last.page === page || last.text.length < SCRAP);
      if (goesOn) last.text += `\n${line}`;
      else parts.push({ title: openingOf(line), level: 1, page, text: line });
    }
  }
  return parts;
}

const openingOf = (line: string) => {
  // "细胞膜是…": what is explained first gives the name.
  const subject = /^(.{2,12}?)(?:是|指|包括|分为)/.exec(line)?.[1];
  if (subject) return subject;
  const words = line.split(/[。；，：:;,.!?！？]/, 1)[0]?.trim() || line;
  const letters = [...words];
  return letters.length > 20 ? `${letters.slice(0, 20).join('')}…` : words;
};

/** Sections as a tree: each holds those of a deeper level that follow it. */
export type Branch = Section & { below: Branch[] };

export function treeOf(sections: Section[]): Branch[] {
  const roots: Branch[] = [];
  const path: Branch[] = [];
  for (const section of sections) {
    const branch = { ...section, below: [] };
    while (path.length && (path.at(-1)?.level ?? 0) >= section.level) path.pop();
    (path.at(-1)?.below ?? roots).push(branch);
    path.push(branch);
  }
  return roots;
}
