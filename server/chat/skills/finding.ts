import { linkTo } from '@/lib/screens';
import { clip } from '@/lib/text';
import { preparingFor } from '../../home/newcomers';
import { cardOf, type PublicThing, type Shown } from '../public-cards';
import type { Services } from '../services';
import { isAbout, isCommon, openSubjects, type Subject } from '../subject';
import { asksFor, type Part, type Skill, type Turn } from '../turn';

/** What learners call each kind of material; a mind map is only ever their own. */
const CALLED = { course: /课/, bank: /题/, flashcard: /卡/, mindmap: /图/ };
const MATERIAL = '(?:资料|资源|东西|课程?|题库?|真题|卡片?|脑图|思维导图)';
const LOOKS_FOR = new RegExp(
  `(?:找|推荐|有|来[点些份套个几]|[想要][刷做练背看学找]).{0,12}(?<!错)${MATERIAL}(?:推荐)?[吧吗呢。！？!?]*$|${MATERIAL}(?:推荐|有没有|有吗)|(?:找|有|推荐).{1,12}的[吗呢吧。！？!?]*$`,
);
/** After something was looked for. */
const MORE = /^(还有|更多|再来|换一?[批个些]|别的).{0,6}$/;
const BEGINS =
  /从哪|(怎么|如何|怎样)(开始|准备|入手|复习|学|备考)|先[看学]什么|^我?(?:想|要|在|准备|正在)(?:要|开始)?(?:学|考|备考|准备|复习)/;
/** Of the assistant whose chats are for finding material: everything else names what is looked for. */
const ASKS = /什么是|是什么|怎么|为什么|如何|多少|谁/;
const MOST_OWN = 5;
const ONLY_OTHERS = '没有正好是这一种的，有关的有这些：';
const FOUND = '找到这些，点开就能学：';
const KINDS: PublicThing['kind'][] = ['folder', 'bank', 'flashcard', 'course'];

/** Finds courses and other material, public and the learner's own. */
export function finding(context: Services): Skill[] {
  const { store, catalogue } = context;
  const subjects = openSubjects(context);

  /** What is public on the subject; without one, the newest for what the learner is preparing for. */
  const publicOn = ({ user }: Turn, subject: Subject | undefined, kind: PublicThing['kind']) =>
    catalogue
      .find('', subject ? '' : preparingFor(user))
      .filter((thing) => thing.kind === kind && (!subject || isAbout(subject, thing.about)));
  const line = ({ title, description }: Shown) =>
    `- **${title}**${description ? `：${description.split('\n')[0]}` : ''}`;

  function told(turn: Turn, found: PublicThing[], first: string, more: Part[] = []): Part[] {
    const subject = subjects.of(turn)?.name;
    if (!found.length && !more.length)
      return [
        {
          say: `${subject ? `公开的资源里还没有和“${clip(subject, 20, '…')}”有关的` : '现在没有更多公开的资源'}。换个说法再试试，或者用「AI 创作」从自己的资料生成。`,
        },
      ];
    const shown = found.map((thing) => thing.show(turn.user, ''));
    return [{ say: [first, shown.map(line).join('\n')].join('\n\n') }, ...shown.map(cardOf), ...more];
  }
  /** Of the kinds that were asked for; where there is none, whatever else there is on the subject. */
  function material(turn: Turn) {
    const subject = subjects.of(turn);
    const asks = asksFor(turn);
    const isWanted = (kind: keyof typeof CALLED) => CALLED[kind].test(asks);
    const wanted = KINDS.filter((kind) => kind !== 'folder' && isWanted(kind));
    const maps = store.contents.where(
      { user_id: turn.user.id, content_format: 'mindmap', deleted_at: null },
      { newest: true },
    );
    const map = wanted.length ? undefined : maps.find(({ title }) => !subject || isAbout(subject, title));
    const data = map && { title: map.title, app_path: linkTo('/mindmap-content', { contentId: map.id }) };
    const more = data ? [{ card: 'mindmap_card', data }] : [];
    const exact = wanted.flatMap((kind) => publicOn(turn, subject, kind).slice(0, 2));
    if (exact.length || (map && isWanted('mindmap'))) return told(turn, exact, FOUND, more);
    const others = KINDS.flatMap((kind) => publicOn(turn, subject, kind).slice(0, 1)).slice(0, 3);
    if (!wanted.length) return told(turn, others, FOUND, more);
    const formats: string[] = wanted.map((kind) => (kind === 'bank' ? 'quiz' : kind));
    const own = (subject ? subjects.ownOn(turn.user, subject) : [])
      .filter(({ content_format }) => formats.includes(content_format))
      .map(({ title }) => `《${title}》`);
    const first = own.length ? `你的资料库里就有${own.join('')}。别人公开的有：` : ONLY_OTHERS;
    return told(turn, others, first, more);
  }

  /** What comes after the first of each kind. */
  function more(turn: Turn) {
    const subject = subjects.of(turn);
    const others = KINDS.flatMap((kind) => publicOn(turn, subject, kind).slice(kind === 'course' ? 0 : 1));
    if (!others.length && subject)
      return [{ say: `和“${clip(subject.name, 20, '…')}”有关的公开资源就是这些了。` }];
    return told(turn, others.slice(0, 3), '还有这些：');
  }

  /** The learner's own material on what this message names. */
  function ownFor({ user, message }: Pick<Turn, 'user' | 'message'>) {
    const subject = subjects.of({ user, message, before: [] });
    return { subject, own: subject ? subjects.ownOn(user, subject).slice(0, MOST_OWN) : [] };
  }
  function canBegin(turn: Turn) {
    if (!BEGINS.test(turn.message)) return false;
    const { subject, own } = ownFor(turn);
    return (
      own.length > 1 ||
      (!!subject && isCommon(subject) && KINDS.some((kind) => publicOn(turn, subject, kind).length))
    );
  }
  function beginning(turn: Turn): Part[] {
    const { subject, own } = ownFor(turn);
    if (own.length < 2) return material(turn);
    const lines = own.map(({ title }, place) => `${place + 1}. 《${title}》`);
    const say = [
      `你的资料库里已经有“${subject?.name}”的内容，可以按这个顺序来：`,
      lines.join('\n'),
      '想排进日历，告诉我多久以后考、每天能学多少分钟。',
    ].join('\n\n');
    return [{ say }];
  }

  return [
    { tool: 'search_material', fits: canBegin, reply: beginning },
    {
      tool: 'recommend_resources',
      fits: (turn) =>
        MORE.test(turn.message) && (turn.context === 'resource_finder' || LOOKS_FOR.test(asksFor(turn))),
      reply: more,
    },
    {
      tool: 'recommend_resources',
      fits: (turn) =>
        [turn.message, asksFor(turn)].some((said) => LOOKS_FOR.test(said)) ||
        (turn.context === 'resource_finder' && !ASKS.test(turn.message)),
      reply: material,
    },
  ];
}
