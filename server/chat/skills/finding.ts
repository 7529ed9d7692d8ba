import { linkTo } from '@/lib/screens';
import type { Catalogue } from '../../discover/catalogue';
import { inCommon, pairsIn } from '../../making/known';
import type { Services } from '../services';
import { type Part, type Skill, type Turn, wholeOf } from '../turn';

const WANTS_COURSES = /推荐.{0,8}课|有(什么|哪些).{0,6}课程/;
const LOOKS_FOR = /(找|推荐|有没有).{0,12}(资料|资源|题库|闪卡|记忆卡|脑图|思维导图)/;
/** The words of asking say nothing of what is looked for. */
const ASKING = /我想找?|一些|适合|公开|学习|资源|资料|推荐|卡片|几条|最相关|下面|具体|需求|说下|[a-z_]+/g;

type Thing = ReturnType<Catalogue['find']>[number];
type Shown = ReturnType<Thing['show']>;

/** The card that leads to each kind of thing. */
const CARDS = {
  course: ({ id, category }: Shown) => [
    'course_card',
    { category, app_path: linkTo('/course/[id]', { id }) },
  ],
  folder: ({ share_token }: Shown) => [
    'folder_card',
    { app_path: linkTo('/folder/shared/[token]', { token: share_token ?? '' }) },
  ],
  bank: ({ id }: Shown) => ['question_card', { app_path: linkTo('/question-bank/[id]', { id }) }],
  flashcard: ({ share_token }: Shown) => ['flashcard_card', { share_token }],
} satisfies Record<Thing['kind'], (thing: Shown) => [string, object]>;

/** Finds courses and other public material, and the learner's own mind maps. */
export function finding({ store, catalogue }: Services): Skill[] {
  function closest(turn: Turn, kind: Thing['kind'], most: number) {
    const pairs = pairsIn(wholeOf(turn).replace(ASKING, ' '));
    return catalogue
      .find('', '')
      .filter((thing) => thing.kind === kind)
      .map((thing) => ({ thing, shared: inCommon(thing.about, pairs) }))
      .sort((one, other) => other.shared - one.shared)
      .slice(0, most)
      .map(({ thing }) => thing.show(turn.user, ''));
  }
  function cardFor(thing: Shown): Part {
    const [card, data] = CARDS[thing.kind as Thing['kind']](thing);
    return { card: String(card), data: { title: thing.title, ...Object(data) } };
  }
  const line = ({ title, description }: Shown) =>
    `- **${title}**${description ? `：${description.split('\n')[0]}` : ''}`;

  function courses(turn: Turn): Part[] {
    const found = closest(turn, 'course', 2);
    if (!found.length) return [{ say: '现在还没有公开课程。你可以用「AI 创作」从自己的资料生成一门。' }];
    return [
      { say: ['这两门课适合现在开始：', found.map(line).join('\n')].join('\n\n') },
      ...found.map(cardFor),
    ];
  }
  function material(turn: Turn): Part[] {
    const found = (['folder', 'bank', 'flashcard'] as const).flatMap((kind) => closest(turn, kind, 1));
    const [map] = store.contents.where(
      { user_id: turn.user.id, content_format: 'mindmap', deleted_at: null },
      { newest: true, limit: 1 },
    );
    if (!found.length && !map) return [{ say: '现在还没有公开资料，可以先上传自己的讲义。' }];
    return [
      { say: ['找到这些，点开就能学：', found.map(line).join('\n')].join('\n\n') },
      ...found.map(cardFor),
      ...(map
        ? [
            {
              card: 'mindmap_card',
              data: { title: map.title, app_path: linkTo('/mindmap-content', { contentId: map.id }) },
            },
          ]
        : []),
    ];
  }
  return [
    { tool: 'recommend_resources', fits: ({ message }) => WANTS_COURSES.test(message), reply: courses },
    {
      tool: 'recommend_resources',
      fits: ({ message, context, before }) =>
        LOOKS_FOR.test(message) || (context === 'resource_finder' && !before.length),
      reply: material,
    },
  ];
}
