import type { FastifyInstance } from 'fastify';
import { toBuffer } from 'qrcode';
import type { Context } from './context';
import { escaped, page } from './page';
import { gone, Refusal } from './refusal';
import { originOf } from './route';

type Code = { Params: { code: string } };
type Shared = { Querystring: { share?: string } };
type Authorisation = { Querystring: { state?: string; answer?: string } };

const HTML = 'text/html; charset=utf-8';

/** The plain pages that open outside the app, or in a frame of it. */
export async function pageRoutes(server: FastifyInstance, { store, shares, drives, folders }: Context) {
  server.addHook('onRequest', async (_request, reply) => {
    reply.type(HTML).header('cache-control', 'no-store');
  });
  server.setErrorHandler((error, _request, reply) => {
    if (!(error instanceof Refusal)) throw error;
    return reply
      .code(error.status)
      .type(HTML)
      .send(page({ title: error.message }));
  });

  server.get<Code>('/s/:code/qrcode.png', async (request, reply) => {
    const { code } = shares.byCode(request.params.code);
    const picture = await toBuffer(`${originOf(request)}/s/${code}`, { width: 592, margin: 1 });
    return reply.type('image/png').send(picture);
  });

  // A deck of a public folder; its cards turn without a script.
  server.get<Shared>('/studycontentdetail/flashcard-deck', async ({ query: { share = '' } }) => {
    const [token = '', id] = share.split('-');
    const folder = folders.byToken(token);
    const wanted = { id: Number(id), content_format: 'flashcard', folder_id: folder.id, deleted_at: null };
    const deck = store.contents.first(wanted) ?? gone('这套记忆卡已不再公开');
    const cards = store.flashcards.where({ content_id: deck.id });
    const shown = cards.map(
      ({ front, back }) => `<details><summary>${escaped(front)}</summary><p>${escaped(back)}</p></details>`,
    );
    return page({
      title: deck.title,
      text: `共 ${cards.length} 张，点一下看答案`,
      actions: shown.join(''),
      kind: 'deck',
    });
  });

  server.get<Authorisation>('/netdisk/authorize', async ({ query: { state = '', answer } }, reply) => {
    if (answer) {
      const given: Record<string, string> =
        answer === 'agree'
          ? { code: drives.agree(state) }
          : { error: 'access_denied', error_description: '你拒绝了授权' };
      return reply.redirect(`/netdisk/return?${new URLSearchParams({ ...given, state })}`);
    }
    return page({
      title: '授权翎学访问百度网盘',
      text: `${drives.whoAsked(state)}，同意后，翎学可以列出你网盘里的文件，并把你选中的文件存进你的资料库。`,
      // Replacing the page leaves nothing behind that the browser's way back would stop at.
      actions: `<button onclick="go('agree')">同意授权</button>
    <button onclick="go('refuse')">拒绝</button>
    <script>const go = (answer) => location.replace(location.href + '&answer=' + answer)</script>`,
    });
  });
  server.get('/netdisk/return', async () =>
    page({
      title: '正在返回翎学',
      text: '如果这个页面没有自己关上，回到翎学就好。',
      // A browser hides the address of a frame from the app, unless the page itself tells it.
      actions: '<script>parent.postMessage(location.href, location.origin)</script>',
    }),
  );
}
