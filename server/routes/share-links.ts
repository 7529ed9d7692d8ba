import type { Context } from '../context';

export function shareLinkRoutes({ route, shares }: Context) {
  const pictureOf = (origin: string, code: string) => `${origin}/s/${code}/qrcode.png`;

  route('POST /share-redirect', ({ user, body, origin }) => {
    const { code } = shares.linkTo(user, String(body.kind), Number(body.target_id));
    return { code, qrcode_url: pictureOf(origin, code) };
  });
  route('POST /share-redirect/{code}/qrcode', ({ params, origin }) => ({
    qrcode_url: pictureOf(origin, shares.byCode(params.code).code),
  }));
}
