import { PaintStyle, Skia, type SkRect } from '@shopify/react-native-skia';
import type { Pens } from './pens';
import type { Shape } from './shapes';

/** Draws shapes once; however they are moved, the drawing stays the same. */
export function paint(shapes: Shape[], frame: SkRect, pens: Pens) {
  const recorder = Skia.PictureRecorder();
  const canvas = recorder.beginRecording(frame);
  const [fill, line] = [Skia.Paint(), Skia.Paint()];
  for (const brush of [fill, line]) brush.setAntiAlias(true);
  line.setStyle(PaintStyle.Stroke);

  for (const shape of shapes) {
    if (shape.kind === 'text') {
      const { pieces, width } = pens.set(shape.text, shape.letters);
      const begin = shape.isCentred ? shape.x - width / 2 : shape.x;
      fill.setColor(Skia.Color(shape.color));
      for (const { text, font, x } of pieces) canvas.drawText(text, begin + x, shape.y, fill, font);
      continue;
    }
    if (shape.line) line.setColor(Skia.Color(shape.line));
    line.setStrokeWidth(shape.width ?? 0);
    if (shape.kind === 'curve') {
      const { from, bend, to } = shape;
      const path = Skia.PathBuilder.Make()
        .moveTo(from.x, from.y)
        .cubicTo(bend, from.y, bend, to.y, to.x, to.y);
      canvas.drawPath(path.detach(), line);
    } else {
      const { x, y, w, h, radius } = shape;
      const box = Skia.RRectXY(Skia.XYWHRect(x, y, w, h), radius, radius);
      if (shape.fill) fill.setColor(Skia.Color(shape.fill));
      if (shape.fill) canvas.drawRRect(box, fill);
      if (shape.line) canvas.drawRRect(box, line);
    }
  }
  return recorder.finishRecordingAsPicture();
}
