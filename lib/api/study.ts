import { generationApi } from './generation';
import { libraryApi } from './library';
import { newsApi } from './news';
import { planTemplateApi } from './plan-templates';
import { studyItemApi } from './study-items';
import { studyRecordApi } from './study-records';
import { wordbookApi } from './wordbooks';

/** What learners have, make and study, under one name. The records stand with their areas. */
export const studyApi = {
  ...libraryApi,
  ...generationApi,
  ...studyItemApi,
  ...studyRecordApi,
  ...wordbookApi,
  ...newsApi,
  ...planTemplateApi,
};
