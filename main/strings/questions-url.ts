/**
 * The maker's questions page, by language: a setting of the build. While it is empty, the Help menu
 * has no page to open.
 */
export const questionsUrl = { en: "", fr: "" };
