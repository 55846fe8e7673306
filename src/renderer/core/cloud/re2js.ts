/**
 * Stands in for the regular-expression engine that the document database's pipeline queries bring along. The app has
 * no such queries, and the engine would add a tenth to the script that every start loads.
 */
export const RE2JS = {
  compile(): never {
    throw new Error('Pipeline queries with regular expressions are not built in');
  },
};
