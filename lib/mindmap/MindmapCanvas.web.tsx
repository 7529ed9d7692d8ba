import type { SkPicture } from '@shopify/react-native-skia';
import type { Surface, SkPicture as WebPicture } from 'canvaskit-wasm';
import { useEffect, useState } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import type { MindmapViewport } from './viewport';

type Props = { picture: SkPicture; viewport: SharedValue<MindmapViewport> };

/** A browser has a canvas of its own. */
export function MindmapCanvas({ picture, viewport }: Props) {
  const [element, setElement] = useState<HTMLCanvasElement | null>(null);
  const [losses, setLosses] = useState(0);
  const [sheet, setSheet] = useState<Sheet>();
  useEffect(() => {
    if (!element) return;
    const sheet = openSheet(element);
    setSheet(sheet);
    // A phone takes the graphics card away from pages that it has put aside.
    const replace = () => setLosses((losses) => losses + 1);
    element.addEventListener('webglcontextlost', replace);
    return () => {
      element.removeEventListener('webglcontextlost', replace);
      sheet.close();
    };
  }, [element]);
  useEffect(() => {
    if (!sheet) return;
    const draw = () => sheet.draw(picture, viewport.get());
    draw();
    const listener = newListener();
    viewport.addListener(listener, draw);
    return () => viewport.removeListener(listener);
  }, [sheet, picture, viewport]);
  return <canvas key={losses} ref={setElement} style={{ width: '100%', height: '100%', display: 'block' }} />;
}

let lastListener = 1_000_000;
const newListener = () => ++lastListener;

type Sheet = ReturnType<typeof openSheet>;

function openSheet(element: HTMLCanvasElement) {
  const kit = CanvasKit as NonNullable<typeof CanvasKit>;
  const card = hasGraphicsCard() ? kit.MakeWebGLContext(kit.GetWebGLContext(element)) : null;
  let surface: Surface | null = null;
  let frame = 0;

  function surfaceOf(width: number, height: number) {
    if (surface && element.width === width && element.height === height) return surface;
    surface?.dispose();
    Object.assign(element, { width, height });
    surface = card
      ? kit.MakeOnScreenGLSurface(card, width, height, kit.ColorSpace.SRGB)
      : kit.MakeSWCanvasSurface(element);
    return surface;
  }

  return {
    draw(picture: SkPicture, viewport: MindmapViewport) {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => {
        const { canvasW, canvasH, tx, ty, worldCx, worldCy, fitScale, userScale } = viewport;
        if (!canvasW) return;
        // The page may be drawn larger, or lie on its side.
        const { width, height } = element.getBoundingClientRect();
        const density = devicePixelRatio * Math.sqrt((width * height) / (canvasW * canvasH));
        const surface = surfaceOf(Math.round(canvasW * density), Math.round(canvasH * density));
        const canvas = surface?.getCanvas();
        if (!surface || !canvas) return;
        canvas.clear(kit.TRANSPARENT);
        canvas.save();
        canvas.scale(density, density);
        canvas.translate(canvasW / 2 + tx, canvasH / 2 + ty);
        canvas.scale(fitScale * userScale, fitScale * userScale);
        canvas.translate(-worldCx, -worldCy);
        canvas.drawPicture((picture as unknown as { ref: WebPicture }).ref);
        canvas.restore();
        surface.flush();
      });
    },
    close() {
      cancelAnimationFrame(frame);
      surface?.dispose();
      element.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
      card?.delete();
    },
  };
}

/** Where a browser only acts one, the canvas draws faster by itself. */
function hasGraphicsCard() {
  const probe = document.createElement('canvas').getContext('webgl2');
  const names = probe?.getExtension('WEBGL_debug_renderer_info');
  const name = names ? String(probe?.getParameter(names.UNMASKED_RENDERER_WEBGL)) : '';
  probe?.getExtension('WEBGL_lose_context')?.loseContext();
  return probe !== null && !/swiftshader|llvmpipe|software|basic render/i.test(name);
}
