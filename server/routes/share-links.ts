import type { ShareRedirectLink } from '@/lib/api/share-links';
import type { Context } from '../context';

export function shareLinkRoutes({ route, shares }: Context) {
  const pictureOf = (origin: string, code: string) => `${origin}/s/${code}/qrcode.png`;

  route('POST /share-redirect')<ShareRedirectLink>(({ user, body, origin }) => {
    const { code } = shares.linkTo(user, body.text('kind') ?? '', body.id('target_id') ?? 0);
    return { code, qrcode_url: pictureOf(origin, code) };
  });
  route('POST /share-redirect/{code}/qrcode')<{ qrcode_url: string }>(({ params, origin }) => ({
    qrcode_url: pictureOf(origin, shares.byCode(params.code).code),
  }));
}
