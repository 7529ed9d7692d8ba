import { libraryApi } from './library';
import { newsApi } from './news';
import { planTemplateApi } from './plan-templates';

/** What learners have and do, under one name. Each record stands with its area. */
export const studyApi = { ...libraryApi, ...newsApi, ...planTemplateApi };
