import { readQuestionFile } from '../banks/import';
import { importTemplate } from '../banks/import-template';
import { printQuestions } from '../banks/print';
import { answersTo, sentencesOn, toldOf } from '../making/answers/answers';
import { makeExplanation } from '../making/answers/explanation';
import { makeCards } from '../making/cards';
import { makeCourse } from '../making/courses/course';
import { sectionsIn } from '../making/courses/sections';
import { answerPaper, paperIn } from '../making/paper/paper';
import { drawKnowledgeImage } from '../making/pictures/knowledge-image';
import { makeIdPhoto, makeScan } from '../making/pictures/photos';
import { makeSlidesVideo } from '../making/pictures/slides-video';

import { makeCloze } from '../making/questions/gaps';
import { makeQuestionStudy } from '../making/questions/question-study';
import { makeQuestions } from '../making/questions/questions';
import { makeSlides } from '../making/slides';
import { makeMindmap, makeOutline, makeSummary } from '../making/study-texts';
import { printDeck } from '../printing/deck';
import { printMindmap } from '../printing/mindmap';
import { readCards } from '../reading/card-package';
import { figuresIn } from '../reading/figures';
import { drawFile, readPages, readPicture, toUtf8 } from '../reading/files';
import { cutOut, figuresOnPage } from '../reading/page-figures';
import { drawnPages } from '../reading/pdf';

/** What helpers do: whatever unpacks a file that somebody sent, or takes longer the longer a text is. */
export const jobs = {
  readCards,
  readPages,
  readPicture,
  toUtf8,
  drawFile,
  figuresIn,
  drawnPages,
  figuresOnPage,
  cutOut,
  drawKnowledgeImage,
  importTemplate,
  readQuestionFile,
  printDeck,
  printMindmap,
  printQuestions,
  answersTo,
  sectionsIn,
  sentencesOn,
  toldOf,
  paperIn,
  answerPaper,
  makeCards,
  makeCloze,
  makeCourse,
  makeExplanation,
  makeIdPhoto,
  makeMindmap,
  makeOutline,
  makeQuestionStudy,
  makeQuestions,
  makeScan,
  makeSlides,
  makeSlidesVideo,
  makeSummary,
};
export type Jobs = typeof jobs;
