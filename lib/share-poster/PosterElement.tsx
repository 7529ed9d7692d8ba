import {
  Circle,
  drawAsPicture,
  Image,
  LinearGradient,
  loadData,
  Rect,
  type SkImage,
  Skia,
  Text,
  vec,
} from '@shopify/react-native-skia';
import { type FontFamily, type FontsOf, loadFonts } from '@/lib/drawing/fonts';
import { setText } from '@/lib/drawing/set-text';
import { layOut, MARGIN, POSTER_H, POSTER_W, type PosterText, type SharePosterPayload } from './poster';

type Props = { payload: SharePosterPayload; qrImage?: SkImage | null; fontsOf: FontsOf };

export function PosterElement({ payload, qrImage, fontsOf }: Props) {
  const { texts, discs } = layOut(payload);
  return (
    <>
      <Rect x={0} y={0} width={POSTER_W} height={POSTER_H} color="#F4F6FB" />
      <Rect x={0} y={0} width={POSTER_W} height={170}>
        <LinearGradient start={vec(0, 0)} end={vec(POSTER_W, 170)} colors={['#A8BDFF', '#84A2FF']} />
      </Rect>
      <Rect x={18} y={130} width={714} height={738} color="#FFFFFF" />
      <Rect x={18} y={888} width={714} height={180} color="#FFFFFF" />
      {qrImage ? <Image image={qrImage} x={34} y={904} width={148} height={148} fit="fill" /> : null}
      {discs.map((disc) => (
        <Circle key={disc.cy} {...disc} r={14} color="#6F8DFF" />
      ))}
      {texts.flatMap((line) =>
        fitted(line, fontsOf).map(({ text, font, x }) => (
          <Text
            key={`${line.y} ${line.x + x} ${text}`}
            text={text}
            font={font}
            x={line.x + x}
            y={line.y}
            color={line.look.color}
          />
        )),
      )}
    </>
  );
}

/** The layout only estimates widths: a line that comes out wider is drawn a little narrower. */
function fitted({ text, x, look }: PosterText, fontsOf: FontsOf) {
  const fonts = fontsOf(look.family, look.size);
  const scale = Math.min(1, (POSTER_W - MARGIN - x) / setText(text, fonts).width);
  for (const font of fonts) font.setScaleX(scale);
  return setText(text, fonts).pieces;
}

/** The poster with the QR code of that file, as the bytes of a PNG. */
export async function renderPosterImage(payload: SharePosterPayload, qrCode: string) {
  const { texts } = layOut(payload);
  const words: Partial<Record<FontFamily, string>> = {};
  for (const { text, look } of texts) words[look.family] = (words[look.family] ?? '') + text;
  const fontsOf = await loadFonts(words);
  const qrImage = await loadData(qrCode, (data) => Skia.Image.MakeImageFromEncoded(data));
  const picture = await drawAsPicture(
    <PosterElement payload={payload} qrImage={qrImage} fontsOf={fontsOf} />,
  );
  const surface = Skia.Surface.Make(POSTER_W, POSTER_H);
  if (!surface) throw new Error('no canvas');
  surface.getCanvas().drawPicture(picture);
  const poster = surface.makeImageSnapshot().encodeToBytes();
  surface.dispose();
  return poster;
}
