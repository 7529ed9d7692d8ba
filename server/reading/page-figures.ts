import { createCanvas } from '@napi-rs/canvas';
import { openCv } from './open-cv';
import { wordsOnPage } from './pdf';
import { drawPicture } from './picture';
import { figuresAmong } from './picture-figures';
import { framesIn, type Place } from './picture-frames';

/** The figures on a page of a document, which is drawn in this picture. */
export async function figuresOnPage(file: string, number: number, drawn: string) {
  const picture = await drawPicture(drawn);
  const { cv } = await openCv();
  return figuresAmong(cv, framesIn(cv, picture), await wordsOnPage(file, number, picture.width), {
    isInOrder: true,
  });
}

/** Parts of a picture as pictures of their own, each upright. */
export async function cutOut(file: string, places: Place[]) {
  const picture = await drawPicture(file);
  return Promise.all(
    places.map(({ x, y, width, height, turn }) => {
      const canvas = createCanvas(Math.round(width), Math.round(height));
      const context = canvas.getContext('2d');
      context.translate(width / 2, height / 2);
      context.rotate((-turn * Math.PI) / 180);
      context.drawImage(picture, -x, -y);
      return canvas.encode('jpeg', 85);
    }),
  );
}
