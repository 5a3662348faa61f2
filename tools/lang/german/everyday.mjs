// What people are called and say every day, and what no list has. A name that is marked as a mistake on every page is what
// an author sees first of a spelling check.

const words = text => text.trim().split(/\s+/)

export const FIRST_NAMES = words(`
Aaron Adam Adrian Agnes Ahmed Albert Alexander Alfred Ali Alina Alois Amalie Amelie Andrea Andreas Angelika Anja Anna Anneliese Annette Annika Anselm Ansgar Antje Anton Antonia Armin Arne Arno Arnold Arthur
Artur August Axel Aylin Ayse Balthasar Barbara Bastian Beate Ben Benedikt Benjamin Benno Bernd Bernhard Berta Bertha Bettina Bianca Bianka Birgit Birte Björn Bodo Boris Brigitte Bruno Burkhard Carl Carla Carmen
Carolin Caroline Caspar Casper Celine Cem Charlotte Chiara Christa Christian Christine Christoph Clara Claudia Claus Clemens Constantin Cornelia Cornelius Daniel Daniela David Dennis Detlef Diana Dieter Dirk
Dominik Doris Dorothea Eberhard Edda Edgar Edith Eduard Egon Ekkehard Elena Elfriede Elias Elif Elisabeth Elise Elke Ella Ellen Elsa Else Emanuel Emil Emilia Emily Emma Emmi Emre Eric Erich Erik Erika Erna
Ernst Erwin Esther Eugen Eva Evelyn Fabian Fatima Felix Ferdinand Finja Finn Fiona Florian Frank Franz Franziska Frauke Frida Frieda Friederike Friedrich Fritz Gabriel Gabriele Georg Gerd Gerda Gerhard Gerlinde
Gero Gerti Gesine Gideon Gilbert Gisela Gottfried Gottlieb Gregor Greta Grete Gretel Guido Gustav Günter Günther Hanna Hannah Hannes Hans Harald Hartmut Hartwig Hassan Hauke Hedwig Heidi Heidrun Heike Heiko
Heiner Heinrich Heinz Hektor Helena Helene Helga Hella Helmut Henning Henri Henriette Henry Herbert Heribert Hermann Herta Hilde Hildegard Holger Horst Hubert Hugo Ida Ignaz Ilse Imke Immanuel Ines Inge Ingo
Ingrid Irene Iris Irmgard Isabell Isabella Isabelle Isolde Ivo Jacob Jakob Jan Jana Jannik Jasmin Jenny Jens Jeremias Jesper Jessica Jette Joachim Jochen Joel Johann Johanna Johannes Jonas Jonathan Josef
Josefine Joseph Josephine Joshua Jost Judith Jule Julia Julian Juliane Julius Justus Jutta Jörg Jürgen Karin Karl Karsten Kaspar Katharina Katja Kemal Kerstin Kevin Kilian Kira Klara Klaus Klemens Konrad
Konstantin Korbinian Kristin Kurt Larissa Lars Laura Laurenz Lea Leander Lena Leni Lennard Lennart Leon Leonard Leonhard Leonie Leopold Levi Levin Leyla Lia Liam Lilli Lilly Lily Lina Linda Linus Lisa Lisbeth
Liselotte Lotte Louis Louisa Lucas Lucia Lucie Ludger Ludwig Luis Luisa Luise Lukas Luna Lydia Magdalena Magnus Maik Maja Malte Manfred Manuela Marcel Marcus Maren Margarete Margarethe Maria Marianne Marie
Marion Marius Markus Marlene Marlies Marta Martha Martin Martina Marvin Mateo Mathias Mathilda Matilda Mats Matteo Matthias Matthäus Mattis Max Maximilian Maya Mehmet Meike Melanie Melchior Melina Merle Mia
Michael Michel Mike Mila Milan Miriam Mirjam Mohammed Mona Monika Moritz Murat Mustafa Nadine Nadja Natalie Natascha Nathan Nele Nico Nicolas Nicole Niels Niklas Nikolaus Nils Nina Noah Nora Norah Norbert Olaf
Ole Oliver Olivia Olli Omar Oscar Oskar Oswald Ottilie Otto Pascal Patricia Patrick Paul Paula Pauline Peter Petra Philip Philipp Pia Pius Quentin Rainer Ralf Ralph Raphael Rasmus Rebecca Rebekka Regina Reiner
Reinhard Reinhold Renate René Ricarda Richard Rita Robert Robin Roland Roman Romy Ron Rosa Rosalie Ruben Rudi Rudolf Rupert Ruth Sabine Salomon Samuel Sandra Sarah Sascha Sebastian Severin Sibylle Siegfried
Sigrid Silas Silke Silvia Simon Simone Sina Sofia Sonja Sophia Sophie Stefan Stefanie Steffen Stella Stephan Stephanie Susanne Svea Sven Svenja Sylvia Tabea Tamara Tanja Teresa Tessa Thea Theo Theodor Theresa
Thies Thilo Thomas Thorsten Tilda Till Tillmann Tilman Tilo Tim Timo Tina Titus Tjark Tobias Tom Toni Torsten Traugott Tristan Trude Udo Ulf Ulla Ulrich Ulrike Urs Ursula Ute Uwe Valentin Valentina Vanessa Veit
Vera Verena Veronika Victor Victoria Viktor Viktoria Vincent Viola Vitus Volker Waldemar Walter Waltraud Wanda Wendelin Wenzel Werner Wiebke Wieland Wilfried Wilhelm Wilhelmine Willi Willy Wilma Wolfgang
Wolfram Xaver Yannick Yasmin Yusuf Yvonne Zacharias Zita Zoe Zoé`)

export const LAST_NAMES = words(`
Albrecht Arnold Bach Bauer Baumann Beck Becker Beethoven Behrendt Behrens Berger Bergmann Brandt Braun Brecht Busch Böhm Dietrich Einstein Engel Fischer Frank Franke Freud Friedrich Fuchs Goethe Graf Günther
Haas Hahn Hansen Hartmann Hegel Heinrich Herrmann Hoffmann Hofmann Horn Huber Jansen Janssen Jung Jäger Kafka Kaiser Kant Keller Klein Koch Kowalski Kraus Krause Krämer Krüger Kuhn Köhler König Kühn Lang Lange
Lehmann Lindner Lorenz Ludwig Maier Martin Mayer Meier Merkel Meyer Mozart Möller Müller Neumann Nguyen Nietzsche Nowak Otto Peters Petersen Pfeiffer Pohl Richter Rilke Roth Sauer Schiller Schmid Schmidt
Schmitt Schmitz Schneider Scholz Schopenhauer Schreiber Schröder Schubert Schulte Schulz Schulze Schumacher Schuster Schwarz Schäfer Seidel Seifert Simon Sommer Stein Thomas Vogel Vogt Voigt Wagner Walter Weber
Werner Winkler Winter Wolf Wolff Yilmaz Ziegler Zimmermann`)

/** Makes, places and abbreviations that everybody knows. */
export const KNOWN = words('ADHS Corona Covid CT Hartz Hongkong Ibiza Ikea Instagram MRT Mumbai Netflix OP Schwabing Shanghai Usedom WG WGs WhatsApp')

export const SAID = words('hm hmm oha naja aua ey ups hoppla boah puh brr psch pscht hehe hahaha joa jep moin sorry')

/** Forms of the spoken language, each with the word that it is read as. */
export const SHORTER = [['nix', 'nichts'], ['sowas', 'etwas'], ['drum', 'darum'], ['heut', 'heute'], ['erstmal', 'zunächst'], ['aufm', 'auf'], ['Jungs', 'Burschen']]
