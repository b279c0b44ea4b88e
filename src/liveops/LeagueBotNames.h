/*
 * A fixed table of first names for the bots that fill up a competition, built at compile time and
 * never changed while the game runs.
 */
#pragma once

#include <array>

// Who fills the table of a competition that has too few players.
struct LeagueBotNames {
  // The size is written by hand and has to change together with the names. One name too many
  // doesn't compile, but one too few does, and leaves a null pointer at the end for whoever picks
  // that place. The names run almost alphabetically, so neighbours in the list tend to start with
  // the same letter.
  static constexpr std::array<const char*, 148> botNames = {"Ada", "Alba", "Alfie", "Alma",
      "Amelia", "Amos", "Anna", "Anton", "Archie", "Arlo", "Arthur", "Astrid", "Aurora", "Basil",
      "Bea", "Bella", "Benno", "Bertie", "Bianca", "Billie", "Birgit", "Bruno", "Camille", "Carla",
      "Casper", "Cecily", "Celia", "Charlie", "Chloe", "Clara", "Clement", "Cora", "Daisy", "Dana",
      "Daphne", "Delia", "Dora", "Dorothy", "Edgar", "Edith", "Eleanor", "Eli", "Elise", "Ella",
      "Elmer", "Elsa", "Emil", "Emma", "Enzo", "Erika", "Ernest", "Esme", "Estelle", "Ethel", "Eva",
      "Felix", "Fern", "Fiona", "Flora", "Florence", "Frank", "Freya", "Frida", "Gemma", "George",
      "Gilbert", "Ginger", "Gloria", "Grace", "Greta", "Gus", "Hanna", "Harold", "Harriet",
      "Hattie", "Heidi", "Helen", "Henry", "Hilda", "Holly", "Hugo", "Ida", "Ines", "Iris", "Isaac",
      "Ivy", "Jane", "Jasmine", "Jasper", "Jette", "Joan", "Jonas", "Josie", "Julia", "June",
      "Karl", "Kira", "Klara", "Lars", "Laura", "Leo", "Lena", "Levi", "Lila", "Lily", "Linus",
      "Lotte", "Louis", "Lucy", "Luna", "Mabel", "Maja", "Margot", "Maria", "Martha", "Matilda",
      "Maud", "Max", "Mia", "Milo", "Mina", "Molly", "Nadia", "Ned", "Nell", "Nina", "Noah", "Nora",
      "Olga", "Olive", "Oscar", "Otis", "Otto", "Paula", "Pearl", "Penny", "Petra", "Philip",
      "Polly", "Quentin", "Rita", "Robin", "Rosa", "Ruby", "Rufus", "Ruth", "Sally", "Sam"};
};
