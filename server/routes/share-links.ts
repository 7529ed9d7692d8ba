import type { SharedThing, ShareRedirectLink } from '@/lib/api/share-links';
import type { Context } from '../context';
import { trialOf } from '../library/trial';

export function shareLinkRoutes(context: Context) {
  const { route, shares, contents } = context;
  const pictureOf = (origin: string, code: string) => `${origin}/s/${code}/qrcode.png`;

  route('POST /share-redirect')<ShareRedirectLink>(({ user, body, origin }) => {
    const { code } = shares.linkTo(user, body.text('kind') ?? '', body.id('target_id') ?? 0);
    return { code, qrcode_url: pictureOf(origin, code) };
  });
  route.open('GET /share-redirect/{code}')<SharedThing>(async ({ user, params, origin }) => {
    const { content, ...thing } = shares.opened(shares.byCode(params.code), user);
    if (!content) return thing;
    const file = await trialOf(context, content, origin);
    const { pages_images } = await contents.whole(content, origin);
    return { ...thing, file: { ...file, content: { ...file.content, pages_images } } };
  });
  route('POST /share-redirect/{code}/qrcode')<{ qrcode_url: string }>(({ params, origin }) => ({
    qrcode_url: pictureOf(origin, shares.byCode(params.code).code),
  }));
}
